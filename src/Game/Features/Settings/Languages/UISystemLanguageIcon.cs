namespace Quorvel.UI;

public sealed class LanguageSprite
{
    [Field] public ELanguageCode LanguageCode;
    [Field] public Sprite? Sprite;
}

/// <summary>The flag of the game's language.</summary>
public sealed class UISystemLanguageIcon : Component
{
    [Field] private Image Image = null!;
    [Field] private List<LanguageSprite> LanguageSpriteList = [];

    protected override void OnStart() => Refresh();

    public void Refresh()
    {
        var language = DataEntityManager.Instance.LanguageCode;
        if (LanguageSpriteList.Find(known => known.LanguageCode == language)?.Sprite is { } sprite)
            Image.Sprite = sprite;
        else
            LogUtil.Error($"[UILanguageButton] Not have {language} sprite!");
    }
}
