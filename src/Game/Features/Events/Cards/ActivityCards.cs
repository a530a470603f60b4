using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

// A card for each activity.

public sealed class UIEventJigsawPuzzle : UIActivityCard
{
    protected override RedpointType? Badge => RedpointType.JigsawPuzzle_RedPoint;

    protected override long LeftTime => ActivitiesManager.Instance.GetPuzzleEventLeftTime();

    public void OnCell() => Open("UIPopPuzzleMain");

    protected override void ShowLeftTime(UITextLocalization label) => ActivitiesManager.Instance.SetPuzzleEventLeftDayString(label, false);
}

public sealed class UIEventKeyFree : UIActivityCard
{
    protected override RedpointType? Badge => RedpointType.KeyFree_Redpoint;

    protected override long LeftTime => ActivitiesManager.Instance.GetKeyFreeLeftTime();

    public void OnCell()
    {
        const string Popup = nameof(UIPopKeyFree);
        if (WindowManager.Instance is not { } popups || !ResourcesAsset.Has<SceneObject>(popups.GetDefaultPathPre(Popup) + Popup) || Load<UIPopKeyFree>(Popup) is not { } view)
        {
            Open(Popup);
            return;
        }
        view.EnterSource = EnterStorySource.lobby_poster;
        view.Open();
    }

    protected override void ShowLeftTime(UITextLocalization label) => ActivitiesManager.Instance.SetKeyFreeLeftDayString(label, true);
}

public sealed class UIEventLimitedPack : UIActivityCard
{
    protected override RedpointType? Badge => RedpointType.LimitedPack_Redpoint;

    protected override long LeftTime => ActivitiesManager.Instance.GetLimitedPackLeftTime();

    public void OnCell() => Open("UIPopActivityLimitedPack");

    protected override void ShowLeftTime(UITextLocalization label) => ActivitiesManager.Instance.SetLimitedPackLeftDayString(label, true);
}

public sealed class UIEventLimitedProgressPack : UIActivityCard
{
    protected override RedpointType? Badge => RedpointType.LimitedProgressPack_Redpoint;

    protected override long LeftTime => ActivitiesManager.Instance.GetLimitedProgressPackLeftTime();

    public void OnCell() => Open("UIPopActivityLimitedProgressPack");

    protected override void ShowLeftTime(UITextLocalization label) => ActivitiesManager.Instance.SetLimitedProgressPackLeftDayString(label, true);
}

public sealed class UIEventPiggyBank : UIActivityCard
{
    protected override long LeftTime => ActivitiesManager.Instance.GetPiggyBankLeftTime();

    public void OnCell() => Open("UIPopPiggyBank");

    protected override void ShowLeftTime(UITextLocalization label) => ActivitiesManager.Instance.SetPiggyBankLeftDayString(label);
}

/// <summary>The page opens the view of the season.</summary>
public sealed class UIEventReadingReward : UIActivityCard
{
    protected override RedpointType? Badge => RedpointType.ReadingReward_Redpoint;

    protected override long LeftTime => PlayerDataManager.Instance.GetaLeftReadingRewardTime();

    protected override void ShowLeftTime(UITextLocalization label) => ActivitiesManager.Instance.SetReadingRewardLeftDayString(label, true);

    // Set up by the page alone.
    protected override void OnEnable() { }
}

public sealed class UIEventSecretBox : UIActivityCard
{
    protected override RedpointType? Badge => RedpointType.SecretBox_Redpoint;

    protected override long LeftTime => ActivitiesManager.Instance.GetSecretBoxLeftTime();

    public void OnCell() => Open("UIPopSecretBox");

    protected override void ShowLeftTime(UITextLocalization label) => ActivitiesManager.Instance.SetSecretBoxLeftDayString(label, true);
}

public sealed class UIEventSignInSevenDays : UIActivityCard
{
    protected override RedpointType? Badge => RedpointType.SignInSevenDays_Redpoint;

    protected override long LeftTime => ActivitiesManager.Instance.GetSignInSevenDaysLeftTime();

    public void OnCell() => Open("UIPopSignInSevenDays");

    protected override void ShowLeftTime(UITextLocalization label) => ActivitiesManager.Instance.SetSignInSevenDaysLeftDayString(label, true);
}
