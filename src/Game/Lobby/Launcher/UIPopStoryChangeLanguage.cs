using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.Translate;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A language on a story's page, with how many chapters it has.</summary>
public sealed class UILanguageCell : Component
{
    [Field] public ELanguageCode LanguageCode;
    [Field] private Button Btn = null!;
    [Field] private SceneObject Mark = null!, Lock = null!;
    [Field] private UITextLocalization? SupportChapter;

    public void Init(bool isLock, ELanguageCode selectedLanguage, string storyCode, int chapterIndex)
    {
        Lock.SetActive(isLock);
        Mark.SetActive(LanguageCode == selectedLanguage);
        if (!SupportChapter.Alive())
            return;
        var chapters = GameConfigManager.Instance.GetStoryLanguageSupportChapters(storyCode, LanguageCode);
        SupportChapter.Object.SetActive(chapters != 0 && FontSetting.Current.SupportLanguages.Contains(LanguageCode));
        SupportChapter.SetParam("CHAPTER", chapters.ToString(), refresh: true);
    }

    /// <summary>Replaces the callback before.</summary>
    public void RegisterButton(Action callback)
    {
        Btn.Clicked.RemoveAllListeners();
        Btn.Clicked.AddListener(callback);
    }
}

/// <summary>Changes the language from a story's page, which comes back when the game has started anew.</summary>
public sealed class UIPopStoryChangeLanguage : UIOrvaneAnimView
{
    [Field] private List<UILanguageCell> LanguageCellList = [];

    private string _storyCode = "";
    private int _index = -1;
    private List<ELanguageCode> SupportLanguageCodes = [];

    /// <summary>Chosen here, not yet the game's.</summary>
    public ELanguageCode CurLanguage { get; private set; }

    private static List<ELanguageCode> OfTheGame => FontSetting.Current.SupportLanguages;

    /// <param name="index">The chapter that is read next.</param>
    public void SetStoryInfo(string storyCode, int index)
    {
        (_storyCode, _index) = (storyCode, index);
        SupportLanguageCodes = GameConfigManager.Instance.GetChapterSupportLanguageCodes(storyCode, index);
        CurLanguage = UILanguageButton.ReadingLanguage(SupportLanguageCodes);
        Refresh();
        foreach (var language in OfTheGame.AsEnumerable().Reverse().Where(SupportLanguageCodes.Contains).Append(CurLanguage))
            LanguageCellList.Find(cell => cell.LanguageCode == language)?.Object.SetAsFirstSibling();
    }

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public void Refresh()
    {
        foreach (var cell in LanguageCellList)
        {
            var isThere = SupportLanguageCodes.Contains(cell.LanguageCode) && OfTheGame.Contains(cell.LanguageCode);
            cell.Init(!isThere, CurLanguage, _storyCode, _index);
            cell.RegisterButton(isThere ? () => ChangeLanguage(cell.LanguageCode) : LanguageUnsupport);
        }
    }

    public void ChangeLanguage(ELanguageCode language)
    {
        CurLanguage = language;
        Refresh();
    }

    public void LanguageUnsupport() =>
        UIPopCommonWarningMin.CreateView("TIPS_LANGUAGE_UNSUPPORT_DESC", "TIPS_LANGUAGE_UNSUPPORT_TITLE", "", "", bSingleButton: true)?.Open();

    public void OnConfirmButton()
    {
        if (CurLanguage == DataEntityManager.Instance.LanguageCode)
        {
            Close();
            return;
        }
        if (WindowManager.Instance?.LoadPanel<UIPopLanguageTip>(nameof(UIPopLanguageTip)) is not { } question)
            return;
        question.Init("LANGUAGE_CHANGE_TIP_TIP1", "LANGUAGE_CHANGE_TIP_TIP2", CurLanguage, () =>
        {
            UserDataManager.Instance.ChangeLanguageCode((int)CurLanguage, isRefresh: true);
            OrvaneSceneDirector.Instance.SwitchLanguageStoryCode = _storyCode;
            Close();
        }, Close);
        question.Open();
    }
}
