namespace Quorvel.UI;

/// <summary>A button at the lobby's edge that knows itself whether it has something to offer.</summary>
public abstract class LobbyRightBarBtn : Component
{
    /// <summary>Shows or hides the button; true when it shows.</summary>
    public abstract bool RefreshBtn();
}

/// <summary>
/// The offers at the right edge of the Discover page. Those of the template are always there and decide for themselves whether they show;
/// those of activities are loaded when the bar is first refreshed, from the folder of the theme.
/// </summary>
public sealed class UILobbyRightBar : Component
{
    [Field] private SceneObject Root = null!;

    [Field] private LobbyRightBarBtn? packageCountDownBtn, questionnaireBtnLobby;
    [Field] private UIWatchAdBtn? watchAdBtn;

    private readonly ThemedButton piggyBank = new("Lobby_PiggyBankBtn"), limitedPack = new("Lobby_LimitedPackBtn"), secretBox = new("Lobby_SecretBoxBtn");

    public void RefreshAllBtn()
    {
        if (packageCountDownBtn.Alive())
            packageCountDownBtn.Object.SetActive(packageCountDownBtn.RefreshBtn());
        if (questionnaireBtnLobby.Alive())
            questionnaireBtnLobby.RefreshBtn();
        if (watchAdBtn.Alive() && watchAdBtn.Object.ActiveSelf)
            watchAdBtn.RefreshBtn();
        RefreshPiggyBankBtn();
        RefreshLimitedPackBtn();
        RefreshSecretBoxBtn();
    }

    public void RefreshPiggyBankBtn() => piggyBank.Refresh(Root);

    public void RefreshLimitedPackBtn() => limitedPack.Refresh(Root);

    public void RefreshSecretBoxBtn() => secretBox.Refresh(Root);

    public void DeactiveAllBtn()
    {
        if (packageCountDownBtn.Alive())
            packageCountDownBtn.Object.SetActive(false);
    }

    protected override void OnEnable()
    {
        this.Listen<RefreshRightBarEvent>(OnRefresh);
        this.Listen<RefreshUIStyleThemeEvent>(OnThemeChanged);
        this.Listen<PiggyBankOpenOrCloseEvent>(OnPiggyBank);
        this.Listen<LimitedPackOpenOrCloseEvent>(OnLimitedPack);
        this.Listen<SecretBoxEventOpenOrCloseEvent>(OnSecretBox);
        RefreshAllBtn();
    }

    protected override void OnDisable() => DeactiveAllBtn();

    protected override void OnUpdate()
    {
        if (watchAdBtn.Alive())
            watchAdBtn.LookForVideo();
    }

    private void OnRefresh(RefreshRightBarEvent _) => RefreshAllBtn();

    private void OnThemeChanged(RefreshUIStyleThemeEvent _)
    {
        // The secret box follows with the next refresh.
        if (!piggyBank.IsOfOldTheme || piggyBank.Refresh(Root))
            if (limitedPack.IsOfOldTheme)
                limitedPack.Refresh(Root);
    }

    private void OnPiggyBank(PiggyBankOpenOrCloseEvent _) => piggyBank.RefreshIfLoaded();

    private void OnLimitedPack(LimitedPackOpenOrCloseEvent _) => limitedPack.RefreshIfLoaded();

    private void OnSecretBox(SecretBoxEventOpenOrCloseEvent _) => secretBox.RefreshIfLoaded();

    /// <summary>An activity's button and the theme folder that it came from.</summary>
    private sealed class ThemedButton(string template)
    {
        private LobbyRightBarBtn? button;
        private string theme = "";

        public bool IsOfOldTheme => UIStyleManager.Instance.GetUIFolderName(template) != theme;

        /// <summary>False while there is no such template.</summary>
        public bool Refresh(SceneObject root)
        {
            if (!button.Alive() || IsOfOldTheme)
            {
                if (button.Alive())
                    button.Object.Destroy();
                theme = UIStyleManager.Instance.GetUIFolderName(template);
                var path = $"UI/{theme}/Prefab/{template}";
                button = ResourcesAsset.Has<SceneObject>(path) ? ResourcesAssetHelper.LoadComponent<LobbyRightBarBtn>(path, root) : null;
            }
            RefreshIfLoaded();
            return button.Alive();
        }

        public void RefreshIfLoaded()
        {
            if (button.Alive())
                button.RefreshBtn();
        }
    }
}
