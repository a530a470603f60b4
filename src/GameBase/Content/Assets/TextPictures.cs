/*
 * Turns sprites under "UI/Emoji/" into pictures on first request, then answers from a dictionary.
 */
namespace Quorvel.Assets;

/// <summary>The small pictures that stand in texts, by name.</summary>
internal static class TextPictures
{
    private static readonly Dictionary<string, InlinePicture?> known = [];

    public static InlinePicture? Find(string name)
    {
        // A stored null is a hit too: a missing sprite isn't looked up again until the dictionary
        // is cleared.
        if (known.TryGetValue(name, out var picture))
            return picture;
        SimpleSingletons.Add(known.Clear);
        return known[name] = ResourcesAsset.Find<Sprite>("UI/Emoji/" + name) is { } sprite ? InlinePicture.From(sprite) : null;
    }
}
