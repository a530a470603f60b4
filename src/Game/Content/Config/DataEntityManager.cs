using Quorvel;

/// <summary>The configuration tables and the localized texts.</summary>
public sealed class DataEntityManager : SimpleSingleton<DataEntityManager>
{
    /// <summary>An unknown id shows itself.</summary>
    public string TranslateText(string id, ELanguageCode languageCode = ELanguageCode.Unknown) => id;

    public string TranslateStoryText(string id, ELanguageCode languageCode = ELanguageCode.Unknown) => id;

    public string TranslateItemText(string id, ELanguageCode languageCode = ELanguageCode.Unknown) => id;

    /// <summary>The default for a setting without a row.</summary>
    public int GetKVInt(string key, int defaultValue = 0) => defaultValue;

    /// <summary>The highest number of a question; 0 without any.</summary>
    public int GetQuestionnaireMax(QuestionnairePage page) => 0;
}

public enum QuestionnairePage { StoryPrize, LobbyPrize }
