using Quorvel.UserData;

/// <summary>The characters on stage and what they wear.</summary>
public class CharacterDisplayManager
{
    public virtual void InstantHideAllCharacters() { }

    public virtual void InstantChangeAppearance(AppearanceData appearance) { }

    public virtual void InstantChangeAppearanceByTag(string charName, string tag) { }

    /// <summary>Puts on the character what the option at this index offers.</summary>
    public virtual void InstantChangeLook(LineGroupAppearanceChoice choice, int index) { }

    /// <summary>Forgets every character whose name contains this one.</summary>
    public virtual void ClearCharacter(string charName) { }

    /// <summary>Keeps the character's present look, to return to it.</summary>
    public virtual void CacheAppearance(string charName) { }

    public virtual void RevertCachedAppearance(string charName) { }

    /// <summary>From now on the character speaks with the other one's body.</summary>
    public virtual void ChangeBody(string charName, string bodyName) { }

    public virtual void ChangeDefaultEmotion(string charName, string emotion) { }

    /// <summary>Null for a character that was never on stage.</summary>
    public virtual AppearanceData? GetAppearanceData(string charName) => null;

    /// <summary>The faces that the character's art has to choose from.</summary>
    public virtual IReadOnlyList<string> GetFaces(string charName) => [];

    public virtual bool IsWearing(string clothes) => false;
}
