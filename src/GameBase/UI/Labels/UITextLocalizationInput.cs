namespace Quorvel.UI;

/// <summary>Gives the text field beside it the font of the current language.</summary>
public sealed class UITextLocalizationInput : Component
{
    [Field] private TextInput? targetText;

    /// <summary>Null when there is none.</summary>
    public TextInput? TargetText => targetText.Alive() ? targetText : targetText = Get<TextInput>();

    public void RefreshText() => TranslateManager.Instance.InitFontAsset(TargetText);

    protected override void OnEnable() => RefreshText();
}
