using System.Text;

namespace Fablet.Engine;

/// <summary>A text as it was written, such as a chapter's script.</summary>
public sealed class TextAsset(byte[] bytes) : EngineObject
{
    private string? text;

    public byte[] Bytes { get; } = bytes;

    public string Text => text ??= Encoding.UTF8.GetString(Bytes);
}
