namespace Quorvel.UI;

/// <summary>A button at the lobby's edge that is there as long as its activity runs, and says how long that is.</summary>
public abstract class LobbyActivityBtn : LobbyRightBarBtn
{
    [Field] private Button Button = null!;
    [Field] protected UITextLocalization TimeText = null!;

    protected abstract bool IsRunning { get; }

    /// <summary>Seconds.</summary>
    protected abstract long LeftTime { get; }

    /// <summary>What it opens.</summary>
    protected abstract string Popup { get; }

    public override bool RefreshBtn()
    {
        Object.SetActive(IsRunning);
        return Object.ActiveSelf;
    }

    protected abstract void ShowLeftTime();

    protected override void OnCreate() => Button.Clicked.AddListener(() => WindowManager.Instance?.OpenPanel(Popup));

    protected override void OnEnable() => StartRoutine(Countdown.Run(() => LeftTime, ShowLeftTime, () => Object.SetActive(false)));
}
