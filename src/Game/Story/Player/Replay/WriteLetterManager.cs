using Quorvel;

/// <summary>What a silent replay passed of chats, feeds and written letters, until their views open and show it.</summary>
public sealed class WriteLetterManager : SimpleSingleton<WriteLetterManager>
{
    private readonly List<LineLetterDialogue> letterDialogs = [];
    private readonly Dictionary<string, List<LineComponent>> chatLines = [];
    private readonly Dictionary<string, List<LineComponent>> socialPlatformLines = [];

    public void AddCacheLetter(LineLetterDialogue line) => letterDialogs.Add(line);

    /// <summary>The list itself.</summary>
    public List<LineLetterDialogue> GetCacheLetter() => letterDialogs;

    public void ClearCacheLetter() => letterDialogs.Clear();

    /// <summary>Keeps dialogue and pictures; other lines, and chats without an id, leave nothing.</summary>
    public void AddCacheChat(string? key, LineComponent line)
    {
        if (line.Type is LineType.Dialogue or LineType.SendImage)
            Add(chatLines, key, line);
    }

    public List<LineComponent> GetCacheChat(string key) => chatLines.GetValueOrDefault(key) ?? [];

    public void ClearCacheChat(string key) => chatLines.GetValueOrDefault(key)?.Clear();

    public void ClearCacheChat() => chatLines.Clear();

    /// <summary>Keeps posts and comments; other lines, and feeds without an id, leave nothing.</summary>
    public void AddCacheSocialPlatform(string? key, LineComponent line)
    {
        if (line.Type is LineType.AddTweet or LineType.AddComment)
            Add(socialPlatformLines, key, line);
    }

    public List<LineComponent> GetCacheSocialPlatform(string key) => socialPlatformLines.GetValueOrDefault(key) ?? [];

    public void ClearCacheSocialPlatform(string key) => socialPlatformLines.GetValueOrDefault(key)?.Clear();

    public void ClearCacheSocialPlatform() => socialPlatformLines.Clear();

    protected override bool IsOfPlayer => true;

    private static void Add(Dictionary<string, List<LineComponent>> conversations, string? key, LineComponent line)
    {
        if (string.IsNullOrEmpty(key))
            return;
        if (!conversations.TryGetValue(key, out var lines))
            conversations[key] = lines = [];
        lines.Add(line);
    }
}
