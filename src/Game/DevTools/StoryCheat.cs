/// <summary>What developers switch while a story is read.</summary>
public static class StoryCheat
{
    /// <summary>Each printed replay is compared with an earlier reading.</summary>
    public static bool NeedScriptRecorderAnalytics;
}
