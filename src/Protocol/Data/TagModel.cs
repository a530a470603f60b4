/*
 * Describes a tag by its name, order and stories, and whether it is enabled.
 */
namespace Server.Models.Data;

[WireRecord]
public sealed class TagModel
{
    public string? Tag;
    public string? Name;
    public int Order;
    public List<string>? Stories;
    public bool Enabled;
}
