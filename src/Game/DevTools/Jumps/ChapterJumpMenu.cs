using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UserData;

/// <summary>Opens another chapter of the story that is read.</summary>
public sealed class ChapterJumpMenu : Component
{
    [Field] private Button confirmBtn = null!;
    [Field] private Button returnBtn = null!;
    [Field] private TextInput inputField = null!;

    /// <summary>The chapter begins anew.</summary>
    [Field] private Toggle resetToggle = null!;

    public void OnClickReturnBtn() => Object.SetActive(false);

    public void OnClickConfirmBtn()
    {
        if (JumpLineMenuBase.TryReadNumber(inputField.Text, out var index))
            Open(index, resetToggle.IsOn);
    }

    internal static void Open(int index, bool restarts)
    {
        var (director, code) = (StoryDirector.Instance, StoryDirector.Instance.StoryCode);
        if (GameConfigManager.Instance.GetChapterData(code, index) is null)
        {
            LogUtil.Error($"[ChapterJumpMenu] {code} has no chapter {index}: the reader stays in this one");
            return;
        }
        AnalyticsData.SetStorySessionID(code);
        if (restarts && PlayerDataManager.Instance.CanRestartChapter(code, index))
            director.SDM.RestartChapter(code, index, isSave: true);
        director.SDM.SetCurChapterIndex(index);
        director.SwitchChapter(code);
        director.EnterStorySource = EnterStorySource.cheat_jump;
        director.SwitchSceneFromStory(ESceneType.Story, withLoadingView: true);
    }

    protected override void OnCreate()
    {
        confirmBtn.Clicked.AddListener(OnClickConfirmBtn);
        returnBtn.Clicked.AddListener(OnClickReturnBtn);
        resetToggle.IsOn = false;
    }
}
