/// <summary>"A. Open the door (Cost Diamond 5)": one option of a choice, or one branch of a condition block.</summary>
public sealed class LineOption : Line
{
    public override LineType Type => LineType.Option;

    public string? ChoiceLetter { get; set; }

    /// <summary>In look choices: the face, hair or outfit on offer.</summary>
    public string? FileName { get; set; }

    public string CostType { get; set; } = CommandConstants.DEFAULT;

    public int CostAmount { get; set; }

    // Conditions keep the blanks between their words.

    public string? Condition { get; set; }

    public string? HideWhen { get; set; }

    public string? LockWhen { get; set; }

    public string? FreeWhen { get; set; }

    /// <summary>False for an option that a looping choice no longer offers.</summary>
    public bool CanVisit { get; set; } = true;

    /// <summary>In accessory choices: the part of the body.</summary>
    public string? AccessoryPart { get; set; }

    /// <summary>In condition blocks the text in brackets decides.</summary>
    public void SetCondition() { }
}
