namespace Fablet.Content;

/// <summary>A file below content/ with the logical path that the game asks for.</summary>
internal sealed class SourceFile
{
    private byte[]? bytes;
    private string? hash;

    public SourceFile(string root, string file)
    {
        File = file;
        var relative = Path.GetRelativePath(root, file).Replace('\\', '/');
        Shown = $"{Path.GetFileName(root)}/{relative}";
        Extension = Path.GetExtension(relative);
        LogicalPath = relative[..^Extension.Length];
    }

    public string File { get; }

    /// <summary>As messages name it.</summary>
    public string Shown { get; }

    public string Extension { get; }

    /// <summary>Slash-separated, without the source's own extension: "Stories/StoryConfig/S001.config".</summary>
    public string LogicalPath { get; }

    public string Name => LogicalPath[(LogicalPath.LastIndexOf('/') + 1)..];

    public byte[] Bytes => bytes ??= System.IO.File.ReadAllBytes(File);

    public string Text => System.Text.Encoding.UTF8.GetString(Bytes).TrimStart('\uFEFF');

    /// <summary>Where the text first stands; 1 when it doesn't.</summary>
    public int LineOf(string text) => 1 + Text.AsSpan(0, Math.Max(0, Text.IndexOf(text, StringComparison.Ordinal))).Count('\n');

    public string Hash => hash ??= DigestUtility.MD5(Bytes);
}
