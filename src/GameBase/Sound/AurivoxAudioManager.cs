namespace Quorvel.Aurivox;

/// <summary>
/// Music and sounds by name, and the banks that hold them: a few are always loaded, a story's with the story. Names that no loaded bank
/// knows are silent. The player's settings and the window's focus mute music and sounds.
/// </summary>
public sealed class AurivoxAudioManager : Singleton<AurivoxAudioManager>
{
    internal const string BankFolder = "Audio/SoundBanks";
    private const string Silence = "None";
    private const string LogTag = "[AurivoxAudioManager]";

    /// <summary>What all stories and the lobby have in common.</summary>
    internal static readonly string[] BaseBanks = ["Init", "Common_BGM", "Common_CTRL", "Common_SFX"];

    /// <summary>The engine's ids by the banks' names.</summary>
    private readonly Dictionary<string, uint> loadedSoundBanks = [];

    private bool isBaseLoaded;
    private int clickedIn = -1;

    /// <summary>Null until the start-up has read one: no bank can be loaded before.</summary>
    public AurivoxAssetManifest? AssetManifest { get; set; }

    /// <summary>The lobby's music, as started last.</summary>
    public string MainBGM { get; private set; } = "";

    /// <summary>Takes the manifest and the banks that came with the program.</summary>
    public void InstallPackaged() => AssetManifest = PackagedBanks.Install() ?? AssetManifest;

    public void Init()
    {
        SoundEngine.AddFolder(Path.Combine(Storage.PersistentFolder, BankFolder));
        AurivoxHelper.Init();
        Button.Sound = () => PlayClick();
    }

    // Banks

    /// <summary>Replaces all loaded banks by those that are always there.</summary>
    public void LoadBaseAssets()
    {
        AurivoxHelper.Reload();
        UnloadAll();
        foreach (var bank in BaseBanks)
            LoadBank(bank);
        isBaseLoaded = true;
        RefreshGlobalAudioControl();
    }

    public void UnloadAll()
    {
        foreach (var bank in loadedSoundBanks.Keys.ToArray())
            UnloadBank(bank);
        isBaseLoaded = false;
    }

    public void LoadBank(string bankName)
    {
        if (loadedSoundBanks.ContainsKey(bankName) || AssetManifest?.GetBankInfo(bankName) is not { } bank)
            return;
        if (AurivoxHelper.LoadBank(string.IsNullOrEmpty(bank.md5) ? bankName : bank.FileName, decodeBank: false, out var id))
            loadedSoundBanks.Add(bankName, id);
    }

    public void UnloadBank(string bankName)
    {
        if (loadedSoundBanks.TryGetValue(bankName, out var id) && AurivoxHelper.UnloadBank(id))
            loadedSoundBanks.Remove(bankName);
    }

    public void LoadStoryBanks(string code, int chapterIndex) => StoryBanks(code, chapterIndex).ForEach(LoadBank);

    public void UnloadStoryBanks(string code, int chapterIndex) => StoryBanks(code, chapterIndex).ForEach(UnloadBank);

    public void LoadStoryThemeBanks(string code) => ThemeBanks(code).ForEach(LoadBank);

    public void UnloadStoryThemeBanks(string code) => ThemeBanks(code).ForEach(UnloadBank);

    // Music

    public void PostMainBGMPlay()
    {
        MainBGM = UIStyleManager.Instance.GetMainBGMName();
        PostEvent(MainBGM + "_Play");
    }

    public void PostMainBGMStop() => PostEvent(MainBGM + "_Stop");

    /// <summary>The theme may have changed.</summary>
    public void TryChangeMainBGM()
    {
        if (UIStyleManager.Instance.GetMainBGMName() == MainBGM)
            return;
        PostMainBGMStop();
        PostMainBGMPlay();
    }

    /// <summary>What the story's poster plays.</summary>
    public void PostStoryThemeBGMPlay(string code) => PostEvent(code + "_Theme_BGM_Play");

    public void PostStoryThemeBGMStop(string code) => PostEvent(code + "_Theme_BGM_Stop");

    /// <summary>Each chapter has one piece of music, silent until a tune is chosen.</summary>
    public void PostStoryBGMPlay(string code, int chapterIndex) => PostEvent($"{code}_{chapterIndex}_BGM_Play");

    public void PostStoryBGMStop(string code, int chapterIndex)
    {
        ChangeStoryBGMState(code, chapterIndex, Silence);
        PostEvent($"{code}_{chapterIndex}_BGM_Stop");
    }

    /// <param name="stateName">The tune; "None" for silence.</param>
    public void ChangeStoryBGMState(string code, int chapterIndex, string stateName) => AurivoxHelper.ChangeState($"{code}_{chapterIndex}", stateName);

    // Sounds

    /// <param name="audioName">With or without the story's code.</param>
    public void PostStorySFXPlay(string code, string audioName) => PostStorySFX(code, audioName, "Play");

    public void PostStorySFXStop(string code, string audioName) => PostStorySFX(code, audioName, "Stop");

    /// <summary>The sound plays until it is stopped.</summary>
    public bool IsStorySFXEndless(string code, string audioName) => AurivoxHelper.IsEndless(StorySFX(code, audioName, "Play"));

    public void PostUISfxPlay(string audioName) => PostEvent(audioName + "_Play");

    /// <summary>The sound of a choice. Its button asks for it, and often also the view that takes the choice: it is heard once.</summary>
    /// <param name="audioName">What the view has for this choice in particular.</param>
    public void PlayClick(string audioName = "UI_BtnConfirm")
    {
        if (clickedIn == Time.FrameCount)
            return;
        clickedIn = Time.FrameCount;
        PostUISfxPlay(audioName);
    }

    public void PostUISfxStop(string audioName) => PostEvent(audioName + "_Stop");

    public void PostEvent(string eventName) => AurivoxHelper.PostEvent(eventName);

    public void StopAll() => AurivoxHelper.StopAll();

    /// <summary>The music goes on.</summary>
    public void StopSounds() => AurivoxHelper.StopEffects();

    // Silence by choice

    public void MuteMusic() => PostEvent("Mute_Bgm");

    public void UnmuteMusic() => PostEvent("Unmute_Bgm");

    public void MuteSFX() => PostEvent("Mute_SFX");

    public void UnmuteSFX() => PostEvent("Unmute_SFX");

    public void MuteAll()
    {
        MuteMusic();
        MuteSFX();
    }

    // A scene may load its sounds while the player is in another window.

    /// <summary>As the player set it.</summary>
    public void RefreshBGMControl()
    {
        if (GameLoop.HasFocus && Upstairs.Game.IsMusicOn)
            UnmuteMusic();
        else
            MuteMusic();
    }

    /// <summary>As the player set it.</summary>
    public void RefreshSFXControl()
    {
        if (GameLoop.HasFocus && Upstairs.Game.IsSoundOn)
            UnmuteSFX();
        else
            MuteSFX();
    }

    public void RefreshGlobalAudioControl()
    {
        if (!isBaseLoaded)
            return;
        RefreshBGMControl();
        RefreshSFXControl();
    }

    protected override void OnFocus(bool focused) => Listen(focused);

    protected override void OnPause(bool paused) => Listen(!paused);

    private void Listen(bool isHeard)
    {
        if (isHeard)
            RefreshGlobalAudioControl();
        else
            MuteAll();
    }

    private void PostStorySFX(string code, string audioName, string action)
    {
        if (string.IsNullOrEmpty(code) || string.IsNullOrEmpty(audioName))
        {
            LogUtil.Error($"{LogTag} PostStorySFX{action} Wrong Parameters! Code: {code}/AudioName: {audioName}");
            return;
        }
        PostEvent(StorySFX(code, audioName, action));
    }

    private static string StorySFX(string code, string audioName, string action) =>
        audioName.StartsWith(code + "_", StringComparison.Ordinal) ? $"{audioName}_{action}" : $"{code}_{audioName}_{action}";

    private List<string> StoryBanks(string code, int chapterIndex) =>
        [code + "_Scene_BGM", code + "_SFX", .. BanksFor($"{code}_{chapterIndex}_BGM_Play")];

    private List<string> ThemeBanks(string code) => [code + "_Theme_BGM", .. BanksFor(code + "_Theme_BGM_Play")];

    private IEnumerable<string> BanksFor(string eventName) =>
        (AssetManifest?.GetBankDependencies(AurivoxHelper.GetEventID(eventName)) ?? [])
        .Select(id => AssetManifest?.GetBankInfo(id)?.name).OfType<string>();
}
