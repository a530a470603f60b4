using System.Globalization;
using Quorvel.Record;
using StoryValue = Quorvel.UserData.AttributeValue;

/// <summary>"*AddAttribute Courage 2 (ShowIcon heart) #Attr_D001_door": changes what the story remembers of its reader.</summary>
public sealed class LineAttribute : TracelessLine, ILineTagged
{
    private string command = "";

    public override LineType Type => LineType.Attribute;

    /// <summary>Additions happen once a tag.</summary>
    public string? Tag { get; set; }

    public string TagType => "Attribute";

    public string AttributeName { get; private set; } = "";

    public string AttributeValue { get; private set; } = "1";

    /// <summary>Without one, no popup tells of the change.</summary>
    public string IconFile { get; private set; } = "";

    public string DisplayName { get; private set; } = "";

    public bool ShowName { get; private set; }

    public bool ShouldDisplayPopup { get; private set; }

    public bool ShouldShowValue { get; private set; }

    public bool ShouldShowLeft { get; private set; }

    public bool IsAddAttribute => command == CommandConstants.ADD_ATTRIBUTE;

    public bool IsSubAttribute => command == CommandConstants.SUB_ATTRIBUTE;

    private bool IsSet => !IsAddAttribute && !IsSubAttribute;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LattributeContext)node;
        command = statement.attribute().GetText();
        AttributeName = statement.attrname().GetText();
        Tag = statement.tag().GetText();
        if (statement.attr_value() is { } value)
            AttributeValue = value.GetText();
        if (statement.attr_params() is not { } parameters)
            return;
        ShouldDisplayPopup = true;
        (IconFile, ShouldShowValue, ShouldShowLeft, ShowName, DisplayName) = ANTLRUtility.ParseAttrKV(parameters.attr_kv());
    }

    public override void Execute()
    {
        StoryUtility.TrackTagEvent(Tag);
        if (IsSet)
            LetAdditionsCount();
        Change();
        if (IsAddAttribute)
            DisplayManager.UIManager.DisplayAddAttributeMessage(this);
        else if (IsSubAttribute)
            DisplayManager.UIManager.DisplaySubAttributeMessage(this);
        EndExecute();
    }

    public override void FastComplete()
    {
        // A tester's jump keeps the attributes, and what was added to them, until they are set.
        if (IsSet && Director.IsCheatFastCompleting)
            LetAdditionsCount();
        if (IsSet || !Interpreter.PutsBack(AttributeName))
            Change();
    }

    public override string ToString()
    {
        var parameters = new LineParamsFormatter();
        parameters.CheckEmptyNullAppend(CommandConstants.SHOW_ICON, IconFile);
        if (ShouldShowValue)
            parameters.Append(CommandConstants.SHOW_VALUE, "");
        if (ShouldShowLeft)
            parameters.Append(CommandConstants.SHOW_LEFT, "");
        var written = parameters.OutputUsingFormat("(", "|", ")");
        return $"*{command} {AttributeName} {AttributeValue} {written}".TrimEnd() + " #" + Tag;
    }

    /// <summary>What is added after the value was set counts, though the reader may have come by before. Inserted pieces may stand above this line.</summary>
    private void LetAdditionsCount()
    {
        foreach (var line in Interpreter.AllOf<Line>())
            if (line is LineAttribute change && change.AttributeName == AttributeName)
                Director.SDM.ForgetAddition(change.Tag!);
            else if (line is LineItem item && item.ItemName == AttributeName)
                Director.SDM.ForgetAddition(item.Mark);
    }

    private void Change()
    {
        var isNumber = int.TryParse(AttributeValue, CultureInfo.InvariantCulture, out var number);
        if (IsSet)
            Director.SDM.SetAttribute(AttributeName, isNumber ? Typed(number) : AttributeValue);
        else if (isNumber)
            Director.SDM.AddAttribute(AttributeName, Tag!, Typed(IsSubAttribute ? -number : number));
        else
            ScriptFaults.Report(this, $"[LineAttribute] Nothing changes: {this}",
                $"\"{AttributeValue}\" can't be added: only whole numbers can.");
        StoryRecordManager.Instance.AddTag(TagEnum.Attribute, Tag!);
    }

    private StoryValue Typed(int number)
    {
        var characters = Director.StoryConfig?.GetChapterConfig(Director.ChapterIndex)?._ChapterData;
        var character = characters?.Find(data => data._name == AttributeName);
        return new StoryValue(number) { AttributeType = character?.type ?? AttributeType.Intimacy };
    }
}
