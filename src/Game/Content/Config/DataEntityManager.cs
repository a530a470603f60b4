using Quorvel;

/// <summary>The configuration tables and the localized texts.</summary>
public sealed class DataEntityManager : SimpleSingleton<DataEntityManager>
{
    /// <summary>An unknown id shows itself.</summary>
    public string TranslateText(string id, ELanguageCode languageCode = ELanguageCode.Unknown) => id;

    public string TranslateStoryText(string id, ELanguageCode languageCode = ELanguageCode.Unknown) => id;

    public string TranslateItemText(string id, ELanguageCode languageCode = ELanguageCode.Unknown) => id;
}
