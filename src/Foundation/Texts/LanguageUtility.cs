/*
 * Keeps a language index, 0 at first and again when a run ends; GetLanguageName throws outside 0
 * to 2.
 */
using Quorvel;

/// <summary>A fixed table of three language names.</summary>
public static class LanguageUtility
{
    private static readonly string[] LanguageName = ["en", "zh-cn", "zh-tw"];

    static LanguageUtility() => SimpleSingletons.Add(static () => LanguageIndex = 0);

    public static int LanguageIndex { get; set; }

    public static string GetLanguageName() => LanguageName[LanguageIndex];
}
