/// <summary>"*ChangeAppearance Anna (Hair bob|Emotion smile)". Parts that are not named stay as they are.</summary>
public sealed class LineChangeAppearance : TracelessLine
{
    public override LineType Type => LineType.ChangeAppearance;

    public string CharName { get; private set; } = "";

    public AppearanceParams Look { get; private set; } = new();

    /// <summary>A look choice, possibly of an earlier chapter, whose result the character wears again.</summary>
    public string TagName => Look.TagName;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lchange_appearanceContext)node;
        CharName = statement.name().GetText();
        Look = ANTLRUtility.ParseAppearanceKV(statement.appearance_params().appearance_kv());
    }

    public override void Execute()
    {
        InstantChangeAppearance();
        EndExecute();
    }

    public override void FastComplete() => InstantChangeAppearance();

    public void InstantChangeAppearance()
    {
        DisplayManager.CharManager.InstantChangeAppearance(Look.Of(CharName));
        if (TagName != "")
            DisplayManager.CharManager.InstantChangeAppearanceByTag(CharName, TagName);
        StoryUtility.SaveClosetData(CharName);
    }

    public override string ToString()
    {
        var parameters = Look.Write();
        parameters.CheckEmptyNullAppend(CommandConstants.TAG_NAME, TagName);
        foreach (var accessory in Look.AccessoryFiles)
            parameters.CheckEmptyNullAppendAccessory(CommandConstants.ACCESSORY, accessory);
        return $"*ChangeAppearance {CharName} {parameters.OutputUsingFormat("(", "|", ")")}";
    }
}
