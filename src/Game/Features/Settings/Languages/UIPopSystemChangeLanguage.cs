namespace Quorvel.UI;

/// <summary>Changes the language from the settings.</summary>
public sealed class UIPopSystemChangeLanguage : LanguagePopup<UISystemLanguageCell>
{
    public override void Show()
    {
        base.Show();
        Begin(DataEntityManager.Instance.LanguageCode);
    }
}

public sealed class UISystemLanguageCell : LanguageCell;
