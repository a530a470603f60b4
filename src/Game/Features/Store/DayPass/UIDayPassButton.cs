using System.Collections;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The day pass of the story whose page is open: on offer, or how long it still runs.</summary>
public sealed class UIDayPassButton : Component
{
    private static readonly Wait interval = Wait.Seconds(0.5f);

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
        TamberEventManager.AddListener<PurchaseDayPassCardEvent>(OnPurchase);
    }

    protected override void OnDisable()
    {
        Btn.Clicked.RemoveListener(OnButton);
        TamberEventManager.RemoveListener<PurchaseDayPassCardEvent>(OnPurchase);
    }

    private void Refresh()
    {
        var isActive = PlayerDataManager.Instance.IsInDayPass(Code);
        Anim?.SetBool("IsActive", isActive);
        Text.SetActive(!isActive);
        CountDownText.Object.SetActive(isActive);
        StopAllRoutines();
        if (isActive && Object.ActiveInHierarchy)
            StartRoutine(CountDown());
    }

    private IEnumerator CountDown()
    {
        while (PlayerDataManager.Instance.GetFinishTime(Code) is >= 1 and var left)
        {
            CountDownText.Text = TimeSpan.FromSeconds(left).ToString(@"hh\:mm\:ss");
            yield return interval;
        }
        Refresh();
    }

    private void OnButton() => UIPopDayPassCard.OpenFor(Code);

    private void OnPurchase(PurchaseDayPassCardEvent _) => Refresh();
}
