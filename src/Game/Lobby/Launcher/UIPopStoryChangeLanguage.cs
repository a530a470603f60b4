using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>Changes the language from a story's page, which comes back when the game has started anew.</summary>
public sealed class UIPopStoryChangeLanguage : LanguagePopup<UILanguageCell>
{
    private string _storyCode = "";
    private int _index = -1;
    private List<ELanguageCode> SupportLanguageCodes = [];

    protected override string StoryCode => _storyCode;

    /// <param name="index">The chapter that is read next.</param>
    public void SetStoryInfo(string storyCode, int index)
    {
        (_storyCode, _index) = (storyCode, index);
        SupportLanguageCodes = GameConfigManager.Instance.GetChapterSupportLanguageCodes(storyCode, index);
        Begin(UILanguageButton.ReadingLanguage(SupportLanguageCodes));
    }

    protected override void ShowCell(UILanguageCell cell, bool isLocked) => cell.Init(isLocked, CurLanguage, _storyCode, _index);

    protected override bool IsThere(ELanguageCode language) => base.IsThere(language) && SupportLanguageCodes.Contains(language);
}

/// <summary>A language on a story's page, with how many chapters it has.</summary>
public sealed class UILanguageCell : LanguageCell
{
    [Field] private UITextLocalization? SupportChapter;

    public void Init(bool isLock, ELanguageCode selectedLanguage, string storyCode, int chapterIndex)
    {
        Init(selectedLanguage, isLock);
        if (!SupportChapter.Alive())
            return;
        var chapters = GameConfigManager.Instance.GetStoryLanguageSupportChapters(storyCode, LanguageCode);
        SupportChapter.Object.SetActive(chapters != 0 && FontSetting.Current.SupportLanguages.Contains(LanguageCode));
        SupportChapter.SetParam("CHAPTER", chapters.ToString(), refresh: true);
    }
}
