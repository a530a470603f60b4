using Quorvel.UserData;

/// <summary>"*ChangeAppearance Anna (Hair bob|Emotion smile)". Parts that are not named stay as they are.</summary>
public sealed class LineChangeAppearance : Line
{
    private AppearanceParams look = new();

    public override LineType Type => LineType.ChangeAppearance;

    public string CharName { get; private set; } = "";

    public string FaceFile => look.Face;

    public string HairFile => look.Hair;

    public string OutfitFile => look.Outfit;

    public string AttachFile => look.Attach;

    public string EmotionFile => look.Emotion;

    /// <summary>Each as "ear_gold": the part of the body, then the file.</summary>
    public List<string> AccessoryFiles => look.Accessories;

    /// <summary>A look choice, possibly of an earlier chapter, whose result the character wears again.</summary>
    public string TagName => look.TagName;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lchange_appearanceContext)node;
        CharName = statement.name().GetText();
        look = ANTLRUtility.ParseAppearanceKV(statement.appearance_params().appearance_kv());
    }

    public override void Execute()
    {
        InstantChangeAppearance();
        EndExecute();
    }

    public override void FastComplete() => InstantChangeAppearance();

    public void InstantChangeAppearance()
    {
        DisplayManager.CharManager.InstantChangeAppearance(
            new AppearanceData(CharName, FaceFile, HairFile, OutfitFile, AttachFile, EmotionFile, [.. AccessoryFiles]));
        if (TagName != "")
            DisplayManager.CharManager.InstantChangeAppearanceByTag(CharName, TagName);
        StoryUtility.SaveClosetData(CharName);
    }

    public override string ToString()
    {
        var parameters = look.Write();
        parameters.CheckEmptyNullAppend(CommandConstants.TAG_NAME, TagName);
        foreach (var accessory in AccessoryFiles)
            parameters.CheckEmptyNullAppendAccessory(CommandConstants.ACCESSORY, accessory);
        return $"*ChangeAppearance {CharName} {parameters.OutputUsingFormat("(", "|", ")")}";
    }
}
