using Quorvel;

/// <summary>Gives labels the font of the current language.</summary>
public sealed class TranslateManager : SimpleSingleton<TranslateManager>
{
    public void InitFontAsset(Label label) { }
}
