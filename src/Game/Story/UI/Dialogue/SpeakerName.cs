internal static class SpeakerName
{
    /// <summary>What a name that languages have different words for begins with, such as Gran's.</summary>
    private const string TextId = "NAME_";

    /// <summary>The name that the reader gave, unless the line has its own. Ready for a label.</summary>
    public static string Of(LineDialogue line) => line.HasDisplayName ? Read(line.DisplayName) : Of(line.IDName);

    /// <summary>The same for who sends a picture.</summary>
    public static string Of(LineSendImage line) => line.HasDisplayName ? Read(line.DisplayName) : Of(line.IDName);

    /// <summary>As the reader knows the character. Ready for a label.</summary>
    public static string Of(string idName)
    {
        var name = StoryDirector.Instance.SDM.GetCustomName(idName);
        return idName switch
        {
            CommandConstants.MC when name == idName => DataEntityManager.Instance.TranslateText("STORY_READER"),
            CommandConstants.TUTORIAL => DataEntityManager.Instance.TranslateText("STORY_TUTORIAL"),
            _ => RichText.Escape(name),
        };
    }

    private static string Read(string displayName) => displayName.StartsWith(TextId, StringComparison.Ordinal)
        ? DataEntityManager.Instance.TranslateText(displayName) : ANTLRUtility.ReplaceDisplayName(displayName) ?? "";
}
