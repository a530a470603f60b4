using Quorvel.Scene;

/// <summary>Copies of characters as they were, hidden, while the reader sees them in another look.</summary>
public sealed class CharacterCache
{
    private readonly Dictionary<string, CharacterBase> copies = [];

    /// <summary>Replaces an earlier copy of that name.</summary>
    public void CacheCharacter(string charName, CharacterBase? character)
    {
        if (CharacterBase.CreateView(StoryDirector.Instance.StoryCode, character, StoryScene.CharacterParentNormal) is not { } copy)
            return;
        copy.Object.SetActive(false);
        if (copies.GetValueOrDefault(charName) is var earlier && earlier.Alive())
            earlier.Object.Destroy();
        copies[charName] = copy;
    }

    /// <summary>Takes the copy out and shows it. Null when there is none.</summary>
    public CharacterBase? GetCachedCharacter(string charName)
    {
        if (!copies.Remove(charName, out var copy) || !copy.Alive())
            return null;
        copy.Object.SetActive(true);
        return copy;
    }
}
