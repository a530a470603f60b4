using Quorvel;
using Quorvel.Config;

internal static class SpeakerName
{
    /// <summary>The name that the reader gave, unless the line has its own. Ready for a label.</summary>
    public static string Of(LineDialogue line)
    {
        if (line.HasDisplayName)
            return ANTLRUtility.ReplaceDisplayName(line.DisplayName) ?? "";
        var name = StoryDirector.Instance.SDM.GetCustomName(line.IDName);
        return line.IsMC && name == CommandConstants.MC ? DataEntityManager.Instance.TranslateText("STORY_READER") : RichText.Escape(name);
    }
}
