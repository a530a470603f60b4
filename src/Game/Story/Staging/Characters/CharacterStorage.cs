/// <summary>The characters loaded for the open story, by the name of their appearance.</summary>
public sealed class CharacterStorage
{
    /// <summary>Null when it isn't loaded, or can't be.</summary>
    public CharacterBase? GetCharacterByAppearanceName(string appearanceName, bool initIfNotExists) => null;

    /// <summary>Forgets every character whose name contains this one.</summary>
    public void ClearCharacter(string name) { }

    public void ClearAll() { }
}
