internal static class SpeakerName
{
    /// <summary>The name that the reader gave, unless the line has its own. Ready for a label.</summary>
    public static string Of(LineDialogue line) =>
        line.HasDisplayName ? ANTLRUtility.ReplaceDisplayName(line.DisplayName) ?? "" : Of(line.IDName);

    /// <summary>As the reader knows the character. Ready for a label.</summary>
    public static string Of(string idName)
    {
        var name = StoryDirector.Instance.SDM.GetCustomName(idName);
        return idName == CommandConstants.MC && name == CommandConstants.MC ? DataEntityManager.Instance.TranslateText("STORY_READER") : RichText.Escape(name);
    }
}
