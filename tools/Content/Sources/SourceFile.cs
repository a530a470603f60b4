using System.Text;
using System.Text.Unicode;

namespace Fablet.Content;

/// <summary>A file below content/ with the logical path that the game asks for.</summary>
internal sealed class SourceFile
{
    /// <summary>Whatever else lies there is refused by its ending.</summary>
    private static readonly string[] Texts = [".csv", ".fablet", ".json", ".ref", ".score", ".svg", ".txt", ".xml"];

    private byte[]? bytes;
    private string? hash;
    private Chapter? chapter;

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

    /// <summary>Without the mark that some editors put before a text.</summary>
    public byte[] Bytes => bytes ??= WithoutMark(System.IO.File.ReadAllBytes(File));

    public string Text => Encoding.UTF8.GetString(Bytes);

    /// <summary>The script of a chapter as it is read, once for all that ask.</summary>
    public Chapter Chapter => chapter ??= new Chapter(Text);

    /// <summary>The first line of a text with letters that aren't UTF-8, as spreadsheets save them; 0 without any.</summary>
    public int LineOfForeignLetters
    {
        get
        {
            if (!Texts.Contains(Extension) || Utf8.IsValid(Bytes))
                return 0;
            var line = 1;
            var rest = Bytes.AsSpan();
            while (rest.IndexOf((byte)'\n') is >= 0 and var end && Utf8.IsValid(rest[..end]))
            {
                rest = rest[(end + 1)..];
                line++;
            }
            return line;
        }
    }

    /// <summary>The line in which the text first stands; 1 when it stands in none.</summary>
    public int LineOf(string text) => 1 + Text.AsSpan(0, Math.Max(0, Text.IndexOf(text, StringComparison.Ordinal))).Count('\n');

    public string Hash => hash ??= DigestUtility.MD5(Bytes);

    private static byte[] WithoutMark(byte[] text) => text is [0xEF, 0xBB, 0xBF, ..] ? text[3..] : text;
}
