/// <summary>Asks for first and last name, one page after the other.</summary>
public sealed class UINameInputGroup : UINameField
{
    [Field] private string firstNameLocalizationId = "", lastNameLocalizationId = "";

    private LineGroupNameInput lgni = null!;
    private NameInputPart curPart;

    /// <summary>The pages come with the block's lines.</summary>
    public void InitView(LineGroupNameInput group)
    {
        lgni = group;
        Object.SetActive(false);
    }

    /// <summary>Turns to the page for this part. Ends the line when it is entered.</summary>
    public void RefreshView(NameInputPart part)
    {
        curPart = part;
        var (title, setting) = part == NameInputPart.LastName ? (lastNameLocalizationId, lgni._LastNameSetting) : (firstNameLocalizationId, lgni._FirstNameSetting);
        ShowPage(title, lgni.CharName, setting?._defaultName ?? "");
    }

    protected override void OnNameEntered(string name)
    {
        var (director, character) = (StoryDirector.Instance, lgni.CharName);
        if (curPart == NameInputPart.FirstName)
        {
            director.SDM.SetFirstNameCustom(character, name);
            Object.SetActive(false);
        }
        else
        {
            director.SDM.SetLastNameCustom(character, name);
            PostClose();
            Object.Destroy();
            AnalyticsUtility.InputNameConfirm(director.SDM.GetFirstName(character), director.SDM.GetLastName(character), director.StoryCode, director.ChapterIndex);
        }
        director.ScriptInterpreter.EndExecute();
    }
}
