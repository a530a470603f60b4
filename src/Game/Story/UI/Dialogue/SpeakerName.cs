using Quorvel;

internal static class SpeakerName
{
    /// <summary>The name that the reader gave, unless the line has its own. Ready for a label.</summary>
    public static string Of(LineDialogue line) => line.HasDisplayName
        ? ANTLRUtility.ReplaceDisplayName(line.DisplayName) ?? ""
        : RichText.Escape(StoryDirector.Instance.SDM.GetCustomName(line.IDName));
}
