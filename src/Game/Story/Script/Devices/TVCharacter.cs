/// <summary>Somebody on TV.</summary>
public sealed class TVCharacter
{
    public string charName = "";
    public TVCharPosition charPosition;
}

public enum TVCharPosition { Left, Middle, Right }
