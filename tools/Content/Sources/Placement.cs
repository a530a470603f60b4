namespace Fablet.Content;

/// <summary>Which region and bundle an asset travels in. Regions are published apart; a bundle is what a device fetches at once.</summary>
internal readonly record struct Placement(string Region, string Bundle)
{
    public const string Base = "Base", Card = "Card", Peripheral = "Peripheral", Audio = "Aurivox";

    // First needed after the lobby has opened.
    private static readonly string[] PeripheralFolders = ["MiniGame", "UserImage", "UserAvatar", "UserAvatarFrame", "BonusPackIcon"];

    /// <summary>Whether it comes with the program: what the lobby needs, and the first story, so that everybody can begin to read at once.</summary>
    public static bool IsPackaged(string region, IReadOnlyCollection<string> storyCodes) => !storyCodes.Contains(region) || region == FirstStory(storyCodes);

    public static string? FirstStory(IReadOnlyCollection<string> storyCodes) => storyCodes.Min(StringComparer.Ordinal);

    /// <param name="storyCodes">Codes of all stories, such as S001.</param>
    public static Placement Of(string path, IReadOnlyCollection<string> storyCodes)
    {
        var parts = path.Split('/');
        var folder = string.Join('$', parts[..^1]).ToLowerInvariant();
        var top = "_$" + parts[0].ToLowerInvariant();
        if (parts[0] == "Cards")
            // Each card is fetched when a player first sees it.
            return new Placement(Card, $"_${folder}${parts[^1].ToLowerInvariant()}");
        // The stories' names come with their covers.
        if (parts is ["Config", "LocalizationBook", ..])
            return new Placement(Card, $"_${folder}");
        foreach (var code in storyCodes)
            if (BelongsTo(parts, code))
                return new Placement(code, folder.Contains(code.ToLowerInvariant()) ? $"_${folder}" : $"_${folder}${code.ToLowerInvariant()}");
        if (PeripheralFolders.Contains(parts[0]))
            return new Placement(Peripheral, top);
        // Themes use the names of the views that they restyle.
        if (parts is ["UI", not "Basic" and not "Widgets", _, _, ..])
            return new Placement(Base, $"{top}${parts[1].ToLowerInvariant()}");
        // The boxes of calls and broadcasts use the names of the usual boxes.
        if (parts is ["UI", "Widgets", "Stories", _, { Length: > 8 } boxes, _] && boxes.EndsWith("Dialogue"))
            return new Placement(Base, $"{top}${boxes.ToLowerInvariant()}");
        return new Placement(Base, top);
    }

    private static bool BelongsTo(string[] parts, string code) => Array.Exists(parts, part =>
        part == code || part.StartsWith(code + ".") || part.StartsWith(code + "_") || part == "Localization" + code || part == "ResourceList" + code
        || part == "ChapterInfo_" + code);
}
