/// <summary>A character whose gender the reader chooses.</summary>
public sealed class GenderRow : Component
{
    [Field] private Label NameText = null!;
    [Field] private Toggle MaleToggle = null!;
    [Field] private Toggle FemaleToggle = null!;

    /// <summary>"M" or "F".</summary>
    public string CurGender { get; private set; } = "";

    public string CharName => NameText.Text;

    public void InitRow(string charName)
    {
        NameText.Text = charName;
        CurGender = StoryDirector.Instance.SDM.GetGenderChoice(charName);
        MaleToggle.SetQuietly(CurGender == CommandConstants.MALE);
        FemaleToggle.SetQuietly(CurGender == CommandConstants.FEMALE);
        Object.SetActive(CurGender is CommandConstants.MALE or CommandConstants.FEMALE);
    }

    public void OnMaleToggle() => Store(MaleToggle, CommandConstants.MALE);

    public void OnFemaleToggle() => Store(FemaleToggle, CommandConstants.FEMALE);

    private void Store(Toggle toggle, string gender)
    {
        if (!toggle.IsOn)
            return;
        StoryDirector.Instance.SDM.SetGenderChoice(CharName, gender);
        CurGender = gender;
    }
}
