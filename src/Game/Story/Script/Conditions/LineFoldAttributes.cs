using Quorvel;
using Quorvel.UserData;

/// <summary>"*FoldAttributes MaxKey [kind,brave] nature": keeps which attribute is the highest, or how high.</summary>
public sealed class LineFoldAttributes : TracelessLine
{
    private string command = "";

    public override LineType Type => LineType.Attribute;

    /// <summary>Receives the result.</summary>
    public string AttributeName { get; private set; } = "";

    /// <summary>"MaxKey", "MinKey", "MaxVal" or "MinVal".</summary>
    public string Predication { get; private set; } = "";

    public string RawAttributeArray { get; private set; } = "";

    public string[] Attributes { get; private set; } = [];

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lfold_attributesContext)node;
        command = statement.fold_attributes().GetText();
        AttributeName = statement.attrname().GetText();
        Predication = statement.attr_predication().GetText();
        RawAttributeArray = statement.attr_array().GetText();
        Attributes = RawAttributeArray.Trim('[', ']').Split(',', StringSplitOptions.RemoveEmptyEntries);
    }

    public override void Execute()
    {
        Compare();
        EndExecute();
    }

    public override void FastComplete()
    {
        if (!Interpreter.PutsBack(AttributeName))
            Compare();
    }

    public override string ToString() => $"*{command} {Predication} {RawAttributeArray} {AttributeName}";

    private static int GetValue(string name)
    {
        if (Director.SDM.TryGetAttributeValue(name, out var value))
            return (int)value.LongValue;
        LogUtil.Warning("[LineFoldAttributes] GetAttributeValues Can not find Attribute: " + name);
        return 0;
    }

    private void Compare()
    {
        // Of equal ones the first counts.
        AttributeValue? result = Predication switch
        {
            "MaxKey" => Attributes.MaxBy(GetValue)!,
            "MinKey" => Attributes.MinBy(GetValue)!,
            "MaxVal" => Attributes.Max(GetValue),
            "MinVal" => Attributes.Min(GetValue),
            _ => null,
        };
        if (result is not null)
            Director.SDM.SetAttribute(AttributeName, result);
        else
            ScriptFaults.Report(this, "[LineFoldAttributes] Execute Unknown Predication: " + Predication,
                $"\"{Predication}\" says nothing to look for.");
    }
}
