/// <summary>"*StartGenderChoice" to "*EndGenderChoice": the reader chooses whether a character is a woman (the first option) or a man.</summary>
public sealed class LineGroupGenderChoice(LineComponent? parent = null) : LineGroupQuestion(parent)
{
    public override LineType Type => LineType.GroupSexChoose;

    public bool ShouldRestart { get; private set; }

    protected override string Command => "StartSexChoose";

    public override void Execute()
    {
        if (!Director.IsGenderChooseCharacter(CharName))
            ScriptFaults.Warn(this, $"[Script] Nobody keeps the gender of {CharName}",
                $"The answer would be forgotten: \"_GenderConfig\" in the story's settings doesn't name {CharName}.");
        DisplayManager.DisplayGenderChoice(this);
    }

    /// <summary>Records the reader's answer.</summary>
    public void Answer(bool isFirst) =>
        Director.SDM.SetGenderChoice(CharName, isFirst ? CommandConstants.FEMALE : CommandConstants.MALE);

    public override void FastComplete() => ShouldRestart = Director.GetSavedChoiceDefaultNull(Tag) is not null;
}
