using System.Collections;
using Quorvel.Config.Remote;
using Quorvel.Loading;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Scene;

/// <summary>Where stories are chosen. It loads the lobby's interface when the start-up has ended, and takes it away when it is left.</summary>
public sealed class LobbyScene : BaseOrvaneScene
{
    private const string DeeplinkEnteringStoryProbability = "DeeplinkEnteringStoryProbability";

    private SceneObject? _UILobbyScene, _UITopBar, _UILoadLobbyRightBar;

    /// <summary>The theme folder that the top bar came from.</summary>
    private string Theme = "";

    static LobbyScene() => SimpleSingletons.Add(static () => IsFromStory = false, isOfPlayer: true);

    private static UserImageScene? userImageScene;

    /// <summary>Where the player's own figure stands; made when it is first looked at.</summary>
    public static UserImageScene? UserImageScene
    {
        get
        {
            if (!userImageScene.Alive())
                LoadUserImageScene();
            return userImageScene;
        }
    }

    /// <summary>The player comes from a story.</summary>
    public static bool IsFromStory { get; set; }

    /// <summary>Also wakes the figure's scene when it was switched off.</summary>
    public static void LoadUserImageScene()
    {
        if (userImageScene.Alive())
        {
            userImageScene.Object.SetActive(true);
            return;
        }
        var folder = UIStyleManager.Instance.GetUIFolderName(nameof(UserImageScene));
        var template = ResourcesAsset.Load<SceneObject>($"UI/{folder}/Prefab/{nameof(UserImageScene)}");
        userImageScene = template?.Instantiate().Get<UserImageScene>();
    }

    /// <summary>Nobody looks at the figure any more: its cameras would go on painting.</summary>
    public static void LetUserImageSceneSleep()
    {
        if (userImageScene.Alive())
            userImageScene.Object.SetActive(false);
    }

    public override void OnEnter()
    {
        base.OnEnter();
        GameLoading.Instance.Run();
        InitSDKOrManager();
        LoadChiefDirector();
        MainCamera?.Object.SetActive(true);
        UserDataManager.Instance.SetLastPosition("Lobby");
        StartRoutine(WaitForLoadingEnd());
    }

    public override void OnExit()
    {
        base.OnExit();
        if (_UILobbyScene.Alive())
            _UILobbyScene.Get<UILobbyScene>()?.DestroyMenus();
        // The field, not the property: asking that would make the figure's scene.
        if (userImageScene.Alive())
            userImageScene.Object.Destroy();
        foreach (var part in (SceneObject?[])[_UILobbyScene, _UITopBar, _UILoadLobbyRightBar, UILoginScene.Instance?.Object])
            part?.Destroy();
        // Windows that are still open would stay on screen in the next scene, whose managers don't know them.
        WindowManager.Instance?.DestroyAllWindow();
        SubviewManager.Instance?.DestroyAllWindow();
    }

    /// <summary>Past the story's own page.</summary>
    public void DirectEnterStory(string storyCode) => OrvaneSceneDirector.Instance.DirectEnterStory(storyCode, EnterStorySource.deeplink);

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen<RefreshUIStyleThemeEvent>(OnRefreshUIStyleThemeEvent);
        this.Listen<ShowLobbyRightBarEvent>(OnShowLobbyRightBarEvent);
        this.Listen<HideLobbyRightBarEvent>(OnHideLobbyRightBarEvent);
    }

    private IEnumerator WaitForLoadingEnd()
    {
        while (GameLoading.Instance.Status < ELoadingStatus.End)
            yield return Wait.NextFrame;
        var isNewPlayer = IsShowRecommendedReading();
        if (isNewPlayer)
            DiscoverSessionManager.PauseStoryImpressionForNewPlayerRecommendation();
        ActivitiesManager.Instance.CheckTheme();
        LoadUILobbyScene();
        LoadTopBar();
        LoadLobbyRightBar();
        AurivoxAudioManager.Instance.PostMainBGMPlay();
        if (isNewPlayer)
            yield return WelcomeNewPlayer();
        else
        {
            AnalyticsUtility.EnterScene();
            TamberEventManager.Raise(new ReturnMainViewEvent());
        }
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    /// <summary>Into the story that brought the player here, or to a choice of a first one. Gifts and offers wait until that is found.</summary>
    private IEnumerator WelcomeNewPlayer()
    {
        // Reading them gives a new player a name and a picture.
        _ = (PlayerDataManager.Instance.Avatar, PlayerDataManager.Instance.UserName);
        PlayerDataManager.Instance.Save();
        UIChiefDirector.Instance?.fullScreenOverlay.DisableTouchCheck();
        AnalyticsUtility.NewPlayerChoose();
        AnalyticsUtility.AdjustFirstOpen();
        LoginTimeManager.Instance.NewUserEnterGamePopCheck();
        var story = MarketingManager.MarketingStoryFromAppLink;
        var isWanted = GameConfigManager.Instance.IsStoryAvailable(story);
        if (isWanted && DataEntityManager.Instance.GetKVFloat(DeeplinkEnteringStoryProbability) * 100 > Random.Shared.Next(100))
        {
            AnalyticsUtility.UpdateABTestProperty(1);
            // While another change of scene ends, the director would drop this one.
            while (OrvaneSceneDirector.Instance.SceneIsLoading)
                yield return Wait.NextFrame;
            DirectEnterStory(story);
            yield break;
        }
        AnalyticsUtility.UpdateABTestProperty(isWanted ? 2 : 0);
        if (UIPopRecommendedChooseV2.TryOpen(isWanted ? story : ""))
            yield break;
        DiscoverSessionManager.ResumeStoryImpressionForNewPlayerRecommendation();
        TamberEventManager.Raise(new ReturnMainViewEvent());
    }

    /// <summary>Nothing was ever opened.</summary>
    private static bool IsShowRecommendedReading() => PlayerDataManager.Instance is { VisitedStories.Count: 0, LastStory.Length: 0 };

    private void LoadUILobbyScene()
    {
        if (_UILobbyScene.Alive())
        {
            _UILobbyScene.SetActive(true);
            _UILobbyScene.Get<UILobbyScene>()?.RefreshView();
        }
        else
            _UILobbyScene = UIChiefDirector.Instance?.LoadLobbyScene();
    }

    private void LoadTopBar()
    {
        if (UIStyleManager.Instance.GetUIFolderName("TopBar") == Theme && _UITopBar.Alive())
            _UITopBar.SetActive(true);
        else
            MakeTopBar();
    }

    private void MakeTopBar()
    {
        _UITopBar?.Destroy();
        if (UIChiefDirector.Instance is { } director)
            (_UITopBar, Theme) = director.LoadTopBar();
    }

    private void LoadLobbyRightBar()
    {
        if (_UILoadLobbyRightBar.Alive())
            _UILoadLobbyRightBar.SetActive(true);
        else
            _UILoadLobbyRightBar = UIChiefDirector.Instance?.LoadLobbyRightBar();
    }

    private void OnRefreshUIStyleThemeEvent(RefreshUIStyleThemeEvent _)
    {
        if (UIStyleManager.Instance.GetUIFolderName("TopBar") != Theme)
            MakeTopBar();
    }

    private void OnShowLobbyRightBarEvent(ShowLobbyRightBarEvent _) => SwitchRightBar(true);

    private void OnHideLobbyRightBarEvent(HideLobbyRightBarEvent _) => SwitchRightBar(false);

    private void SwitchRightBar(bool isShown)
    {
        if (_UILoadLobbyRightBar.Alive())
            _UILoadLobbyRightBar.SetActive(isShown);
    }
}
