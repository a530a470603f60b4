using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Leads to the subscription from a story's page, lit for subscribers.</summary>
public sealed class UIVIPButton : Component
{
    [Field] private Animator Anim = null!;

    /// <summary>Whenever the page shows a story.</summary>
    public void InitVIPButton() => Anim.SetBool("IsActive", PlayerDataManager.Instance.HasSubscriptionRights);

    public void OnButton() => UISubviewVIPIntroduction.OpenAsPopup(isOverPage: true);

    protected override void OnEnable() => this.Listen<PurchaseSubscriptionEvent>(OnSubscription);

    private void OnSubscription(PurchaseSubscriptionEvent _) => InitVIPButton();
}

/// <summary>The row of the Discover page that offers the subscription.</summary>
public sealed class UIVIPClub : UIDiscoverCell
{
    public void OnVIPButton() => UISubviewVIPIntroduction.OpenAsPopup();
}
