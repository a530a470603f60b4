using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>Shows in which language a chapter will be read.</summary>
public sealed class UILanguageButton : Component
{
    [Field] private Button Button = null!;
    [Field] private Image Image = null!;
    [Field] private List<LanguageSprite> LanguageSpriteList = [];

    private string storyCode = "";

    public bool Interactable
    {
        get => Button.Interactable;
        set => Button.Interactable = value;
    }

    public void Init(string storyCode, int chapter)
    {
        this.storyCode = storyCode;
        Refresh(chapter);
    }

    public void Refresh(int chapter) => SetButton(ReadingLanguage(GameConfigManager.Instance.GetChapterSupportLanguageCodes(storyCode, chapter)));

    public void SetButton(ELanguageCode code)
    {
        if (LanguageSpriteList.Find(known => known.LanguageCode == code)?.Sprite is { } sprite)
            Image.Sprite = sprite;
        else
            LogUtil.Error($"[UILanguageButton] Not have {code} sprite!");
    }

    /// <summary>The game's, where the chapter has it.</summary>
    internal static ELanguageCode ReadingLanguage(List<ELanguageCode> offered) =>
        offered.Contains(DataEntityManager.Instance.LanguageCode) ? DataEntityManager.Instance.LanguageCode : FontSetting.Current._defaultLanguageCode;
}
