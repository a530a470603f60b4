/*
 * Lets testers change language, frame rate, speed, quality, downloads, purchases and saved data in
 * the running game. OnStart fills the controls from the present state before it connects their
 * listeners, so filling them is not taken for a choice. The flags for choices, purchases and the
 * automatic test are static, so they outlive this window until the action registered in the static
 * constructor resets them. Actions that spoil or delete stored data finish with GameLoop.Quit.
 * SetUpSpeeds and DeletePlayer also serve the story screen's panel.
 */
using Quorvel;
using Quorvel.Assets;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>Switches of the running game for testers, and damage to test what repairs it.</summary>
public sealed class GameCheat : Component
{
    /// <summary>
    /// 24 × 60 × 60 × 1000.
    /// </summary>
    private const long DayMilliseconds = 86_400_000;
    private const string SpoiltStory = "BLL";
    private const float AutoTestSpeed = 8;

    /// <summary>Looping choices put letters in order that old versions saved the wrong way round.</summary>
    public static bool isUseLoopChoice = true;

    /// <summary>New letters of a choice are saved before the earlier ones.</summary>
    public static bool isAddOptionFromBegin;

    /// <summary>A paid order waits for the tester before the server checks it.</summary>
    public static bool IsPurchaseWait;

    public static bool IsCreateServerFail;

    private static bool isCheatAutoTest;

    [Field] private Button cancelBtn = null!;
    [Field] private Button btnClearSaves = null!;
    [Field] private Dropdown LanguageDropdown = null!;
    [Field] private Button? btnSwitchToHant;
    [Field] private Toggle Toggle30FPS = null!;
    [Field] private Toggle Toggle60FPS = null!;

    [Field] private List<Button> SpeedBtns = [];

    [Field] private Toggle ToggleIndicator = null!;
    [Field] private ToggleGroup ToggleGroupQuality = null!;
    [Field] private Button btnCrashlytics = null!;
    [Field] private Toggle btnAutoTestY = null!;
    [Field] private Toggle btnAutoTestN = null!;
    [Field] private Toggle OptionsFromFront = null!, LoopRepair = null!, WaitWithReceipts = null!, OrderFlag = null!;
    [Field] private Canvas? Template;

    /// <summary>
    /// The reset repeats the fields' starting values. A new static flag has to be added here as
    /// well, or it keeps a tester's choice after a reset.
    /// </summary>
    static GameCheat() => SimpleSingletons.Add(static () =>
    {
        isUseLoopChoice = true;
        isAddOptionFromBegin = IsPurchaseWait = IsCreateServerFail = isCheatAutoTest = false;
    });

    public static bool CheatAutoTest => isCheatAutoTest;

    /// <summary>
    /// The position in the dropdown is used as the language code itself, so the options must stand
    /// in the order of the codes, starting at 0.
    /// </summary>
    public void OnLanguageDropdownChanged(int index) => UserDataManager.Instance.ChangeLanguageCode(index, isRefresh: true);

    public void OnLanguageToggleEN(bool isOn) => SwitchTo(ELanguageCode.En, isOn);

    public void OnLanguageToggleHans(bool isOn) => SwitchTo(ELanguageCode.Hans, isOn);

    /// <summary>The next start asks the system for its language.</summary>
    public void OnClearLanguage() => UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Unknown, isRefresh: false);

    /// <summary>
    /// When the language is Hant already, the second argument is false and SwitchTo does nothing,
    /// which spares a needless refresh.
    /// </summary>
    public void OnSwitchToHant() => SwitchTo(ELanguageCode.Hant, UserDataManager.Instance.LanguageCode != (int)ELanguageCode.Hant);

    public void OnSet30FPS(bool isOn)
    {
        // A toggle also reports being turned off. Only the one turned on may set the rate, or the
        // two would both act on a single change.
        if (!isOn)
            return;
        SystemUtility.Set30FPS();
        LogUtil.Information("Set 30 FPS");
    }

    public void OnSet60FPS(bool isOn)
    {
        if (!isOn)
            return;
        SystemUtility.Set60FPS();
        LogUtil.Information("Set 60 FPS");
    }

    public void OnClickSpeedBtn(int speed) => Time.Scale = speed;

    public void OnToggleIndicator(bool isOn)
    {
        RuntimeIndicator.EnableIndicator = isOn;
        // Keeps the toggle right when this is called from elsewhere; the quiet setter avoids
        // calling this method again through Changed.
        ToggleIndicator.SetQuietly(isOn);
    }

    /// <summary>What the switch of this level does.</summary>
    public Action<bool> OnToggleQualityLevel(int level) => isOn =>
    {
        // The returned action remembers its level. The toggle that goes off is ignored, so one
        // change of level leads to one call of Choose.
        if (isOn)
            QualityControl.Instance.Choose(level);
    };

    /// <summary>Reading by itself needs speed, tickets and diamonds.</summary>
    public void ToggleAutoTestOpen()
    {
        // The state is read from the toggle, not passed in. Turning the test on at speed 1 sets
        // speed 8 and gives 300 tickets and 10,000 diamonds; turning it off sets speed 1 and gives
        // nothing.
        isCheatAutoTest = btnAutoTestY.IsOn;
        if (!isCheatAutoTest || Time.Scale == AutoTestSpeed)
        {
            Time.Scale = 1;
            return;
        }
        Time.Scale = AutoTestSpeed;
        PlayerDataManager.Instance.AddTicket(300, 0, true, null, null);
        PlayerDataManager.Instance.AddDiamond(10_000, true, null, null, ItemSource.res_cheat);
    }

    public void TryResetSaves() => DeletePlayer();

    public void TryCrashlytics() => throw new Exception("test Crashlytics please ignore！");

    public void ClearCache()
    {
        ResourcesCache.ClearAll();
        ResourcesCache.CollectAndUnloadUnused();
    }

    public void GCCollect() => GC.Collect();

    public void ReduceFirstLoginTime() => PlayerDataManager.Instance.ReduceFirstLoginTime(DayMilliseconds);

    public void SetLatestPaidTime()
    {
        PlayerDataManager.Instance.SetLatestPaidTime();
        // Both events follow the new paid time, so listeners that read it find the new value.
        TamberEventManager.Raise(new OnPlayerGroupingChangeEvent());
        TamberEventManager.Raise(new WatchAdRefreshEvent());
    }

    /// <summary>The file can be opened, but holds no story.</summary>
    public void DestroyBLLStoryData()
    {
        // The story file is made for a user id, so without a valid player nothing is written and
        // the game goes on.
        if (!PlayerDataManager.Instance.IsValid())
        {
            LogUtil.Warning("DestroyBLLStoryData - Nothing Happened!");
            return;
        }
        var story = LocalPlayerStoryData.Create(PlayerDataManager.Instance.UserId, SpoiltStory);
        // Only the content is replaced and Save writes the file in its usual form.
        // DestroyBLLStoryData2 overwrites the whole file instead, so the two reach different
        // failures on loading.
        story.Data = "Hello, World!"u8.ToArray();
        story.Save();
        GameLoop.Quit();
    }

    /// <summary>The file can't be opened.</summary>
    public void DestroyBLLStoryData2()
    {
        if (!PlayerDataManager.Instance.IsValid())
        {
            LogUtil.Warning("DestroyBLLStoryData - Nothing Happened!");
            return;
        }
        // Must match the name under which the story is stored: user id 42 gives
        // LocalStorage/LocalPlayerStoryData_42_BLL.fablet.data. If the naming changes, the check
        // below finds no file and only a warning is logged.
        var path = $"LocalStorage/LocalPlayerStoryData_{PlayerDataManager.Instance.UserId}_{SpoiltStory}.fablet.data";
        if (!PersistentFileUtil.Exists(path))
        {
            LogUtil.Warning($"DestroyBLLStoryData - Nothing Happened! `{path}` not exists!");
            return;
        }
        // One byte takes the place of the whole file. Because of the check above, this never
        // creates a file that was not there.
        PersistentFileUtil.WriteAllBytes(path, [1]);
        GameLoop.Quit();
    }

    /// <summary>The next start downloads all content again.</summary>
    public void CleanDownloadedAssets()
    {
        foreach (var folder in (string[])["ResourcesAsset", "Audio/SoundBanks"])
        {
            var path = PersistentFileUtil.GetFullPath(folder);
            if (!Directory.Exists(path))
                continue;
            Directory.Delete(path, recursive: true);
            // The folder is made again, empty, so that code which expects it still finds it. A
            // folder that was missing before stays missing.
            Directory.CreateDirectory(path);
        }
        GameLoop.Quit();
    }

    public void ChangeToStandByCDN() => ChangeHosts(toStandby: true);

    public void ChangeToMainCDN() => ChangeHosts(toStandby: false);

    public void ToggleOptionFromBegin() => isAddOptionFromBegin = !isAddOptionFromBegin;

    public void ToggleUseLoopChoice()
    {
        isUseLoopChoice = !isUseLoopChoice;
        // Repairs remembered under the old setting are dropped after the flag has changed, so that
        // they don't hide the effect of the new one.
        LineGroupChoiceOptions.ForgetRepairs();
    }

    public void TogglePurchaseVerifyWait() => IsPurchaseWait = !IsPurchaseWait;

    public void TogglePurchaseCreateServerFail() => IsCreateServerFail = !IsCreateServerFail;

    public void UpdateUserTierBtn() { }

    public void OnTierBtnClick(int index) { }

    public void InitChapterTest() { }

    public void ToggleUseChapterTestScript(bool isOn) { }

    /// <summary>Each button twice as fast as the one before; the first is the usual speed.</summary>
    internal static void SetUpSpeeds(List<Button> buttons, Action<int> setSpeed)
    {
        for (var i = 0; i < buttons.Count; i++)
        {
            // Position 0 gives 1, then 2, 4 and 8. The variable is declared inside the loop so
            // that each listener keeps its own speed.
            var speed = 1 << i;
            buttons[i].Clicked.AddListener(() => setSpeed(speed));
        }
    }

    /// <summary>Here and on the server, then the game ends.</summary>
    internal static void DeletePlayer() => RequestManager.Instance.DeleteAccount(static _ =>
    {
        // Local data goes only when the request calls back. Until then files and preferences stay,
        // so a failed deletion on the server doesn't cost the local copy.
        LocalStorage.DeleteAll();
        Preferences.DeleteAll();
        Preferences.Save();
        GameLoop.Quit();
    }, null);

    protected override void OnCreate()
    {
        if (Template.Alive())
            Template.SortingLayer = "Pop Layer";
    }

    protected override void OnStart()
    {
        cancelBtn.Clicked.AddListener(() => Object.SetActive(false));
        // A language code below 0 has no option in the list, so the first one is shown instead.
        LanguageDropdown.SetQuietly(Math.Max(0, (int)DataEntityManager.Instance.LanguageCode));
        LanguageDropdown.Changed.AddListener(OnLanguageDropdownChanged);
        if (btnSwitchToHant.Alive())
        {
            // Listeners added to this button in code before are dropped, so that a click runs only
            // OnSwitchToHant.
            btnSwitchToHant.Clicked.RemoveAllListeners();
            btnSwitchToHant.Clicked.AddListener(OnSwitchToHant);
        }
        SetUpFrameRate();
        SetUpSpeeds(SpeedBtns, OnClickSpeedBtn);
        ToggleIndicator.SetQuietly(RuntimeIndicator.EnableIndicator);
        ToggleIndicator.Changed.AddListener(OnToggleIndicator);
        SetUpQuality();
        btnAutoTestY.SetQuietly(isCheatAutoTest);
        btnAutoTestN.SetQuietly(!isCheatAutoTest);
        // Listening to one of the pair is enough: its Changed comes for on and for off, and
        // ToggleAutoTestOpen reads which it was.
        btnAutoTestY.Changed.AddListener(_ => ToggleAutoTestOpen());
        // The methods for these four flags flip the static field and take no value from the
        // toggle. The toggles must therefore start equal to the fields, or they would show the
        // opposite from then on.
        OptionsFromFront.SetQuietly(isAddOptionFromBegin);
        LoopRepair.SetQuietly(isUseLoopChoice);
        WaitWithReceipts.SetQuietly(IsPurchaseWait);
        OrderFlag.SetQuietly(IsCreateServerFail);
        btnClearSaves.Clicked.AddListener(TryResetSaves);
        btnCrashlytics.Clicked.AddListener(TryCrashlytics);
    }

    private static void SwitchTo(ELanguageCode language, bool isOn)
    {
        if (isOn)
            UserDataManager.Instance.ChangeLanguageCode((int)language, isRefresh: true);
    }

    /// <summary>Makes the downloader change hosts by itself, so that this is logged and reported. The server may have forbidden the change.</summary>
    private static void ChangeHosts(bool toStandby)
    {
        // If LimitedRetryTimes is 0, the host is set directly. Otherwise the opposite host is set
        // and the retry count is put one past the limit, so that the downloader itself moves to
        // the wanted one. With a limit of 3 and the standby host wanted, IsStandbyCDN becomes
        // false and RetryTimes 4.
        AssetDownloader.IsStandbyCDN = AssetDownloader.LimitedRetryTimes == 0 ? toStandby : !toStandby;
        if (AssetDownloader.LimitedRetryTimes != 0)
            AssetDownloader.RetryTimes = AssetDownloader.LimitedRetryTimes + 1;
    }

    private void SetUpFrameRate()
    {
        // The two toggles can show only these rates. At any other rate they are left as they are
        // and an error is logged, but the listeners are still added, so a tester can choose a
        // valid rate.
        if (GameLoop.TargetFrameRate is 30 or 60)
        {
            Toggle30FPS.SetQuietly(GameLoop.TargetFrameRate == 30);
            Toggle60FPS.SetQuietly(GameLoop.TargetFrameRate == 60);
        }
        else
            LogUtil.Error("Wrong framerate: {0}", GameLoop.TargetFrameRate);
        Toggle30FPS.Changed.AddListener(OnSet30FPS);
        Toggle60FPS.Changed.AddListener(OnSet60FPS);
    }

    private void SetUpQuality()
    {
        ToggleGroupQuality.AllowNone = false;
        // A toggle's position among the children is its quality level, so reordering them in the
        // layout changes what each one chooses.
        var levels = ToggleGroupQuality.Object.GetAllInChildren<Toggle>();
        for (var i = 0; i < levels.Count; i++)
        {
            // The group lets one toggle be on at a time, and AllowNone = false above keeps the
            // last one from being turned off.
            levels[i].Group = ToggleGroupQuality;
            levels[i].SetQuietly(i == Screen.QualityLevel);
            levels[i].Changed.AddListener(OnToggleQualityLevel(i));
        }
    }
}
