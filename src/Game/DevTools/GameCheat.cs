/// <summary>What developers switch while the game runs.</summary>
public static class GameCheat
{
    /// <summary>Looping choices put letters in order that old versions saved the wrong way round.</summary>
    public static bool isUseLoopChoice = true;

    /// <summary>New letters of a choice are saved before the earlier ones.</summary>
    public static bool isAddOptionFromBegin;
}
