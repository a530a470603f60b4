using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The day pass of the story whose page is open: on offer, or how long it still runs.</summary>
public sealed class UIDayPassButton : Component
{
    private const float SecondsBetweenLooks = 0.5f;

    [Field] private Animator? Anim;
    [Field] private Button Btn = null!;
    [Field] private SceneObject Text = null!;
    [Field] private Label CountDownText = null!;

    private string Code = "";

    public void InitDayPassButton(string code)
    {
        Code = code;
        Refresh();
    }

    protected override void OnEnable()
    {
        Btn.Clicked.AddListener(OnButton);
        this.Listen<PurchaseDayPassCardEvent>(OnPurchase);
    }

    protected override void OnDisable() => Btn.Clicked.RemoveListener(OnButton);

    private void Refresh()
    {
        var isActive = PlayerDataManager.Instance.IsInDayPass(Code);
        Anim?.SetBool("IsActive", isActive);
        Text.SetActive(!isActive);
        CountDownText.Object.SetActive(isActive);
        StopAllRoutines();
        if (isActive && Object.ActiveInHierarchy)
            StartRoutine(Countdown.Run(() => PlayerDataManager.Instance.GetFinishTime(Code), ShowTime, Refresh, SecondsBetweenLooks));
    }

    private void ShowTime() => CountDownText.Text = ActivitiesManager.Clock(PlayerDataManager.Instance.GetFinishTime(Code));

    private void OnButton() => UIPopDayPassCard.OpenFor(Code);

    private void OnPurchase(PurchaseDayPassCardEvent _) => Refresh();
}
