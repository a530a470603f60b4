/// <summary>"#FirstName Anna": the page that asks for this part of a name, with its default.</summary>
public sealed class LineNameInputSetting : Line
{
    public string _defaultName = "";
    public bool _isFirstName, _isLastName;

    public override LineType Type => LineType.NameInputSetting;
}
