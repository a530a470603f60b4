using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>Greets new players. Its button is always in sight, and comes forward when there is something to continue with.</summary>
public sealed class UIPopRecommendedChooseV2 : TasteChoice
{
    [Field] private Button ContinueButton = null!;
    [Field] private CanvasGroup ContinueGroup = null!;
    [Field] private UIRect PanelBackground = null!;

    private Animator? continueAnimator;

    /// <summary>False when the catalogue has nothing to choose from: nobody may be left before an empty choice.</summary>
    public static bool TryOpen(string deeplinkStory)
    {
        if (GameConfigManager.Instance.GetNewbieRecommendTags().Count == 0
            || WindowManager.Instance?.LoadPanel<UIPopRecommendedChooseV2>(nameof(UIPopRecommendedChooseV2)) is not { } view)
            return false;
        view.SetDeeplinkStory(deeplinkStory);
        // The lobby stays out of sight until a story is found, also between the two steps.
        TamberEventManager.Raise(new BlockUserInput(bBlock: true, bWithImage: true));
        view.Open();
        return true;
    }

    public override void Show()
    {
        base.Show();
        Layout.RebuildNow(PanelBackground);
    }

    public override void SetContinueInteractable(bool value)
    {
        ContinueButton.Interactable = ContinueGroup.Interactable = value;
        continueAnimator?.SetBool("IsIn", value);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        continueAnimator = ContinueGroup.Get<Animator>();
    }
}
