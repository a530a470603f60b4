namespace Quorvel;

/// <summary>Whether any character on stage shows as an outline only.</summary>
public sealed class CharacterSilhouetteEvent(bool isOpen) : TamberGameEvent
{
    public readonly bool IsOpen = isOpen;
}
