/// <summary>"*WriteLetter(Type Headline): Dear Anna": one line of the letter that the main character writes.</summary>
public sealed class LineLetterDialogue : Line
{
    public const string KEY_PREFIX = "WRITELETTER";

    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.LetterDialogue;

    public string Dialogue { get; private set; } = "";

    /// <summary>"Headline", "Signature"; anything else belongs to the body.</summary>
    public string? WriteType => parameters.GetValueOrDefault(CommandConstants.TYPE);

    public string KeyID => Localization.Key(KEY_PREFIX);

    public string LocalizableText => Localization.Text(KEY_PREFIX);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lwrite_dialogueContext)node;
        Dialogue = statement.dialogue().GetText();
        parameters = ANTLRUtility.ReadParams(statement.write_params());
        ANTLRUtility.CheckSpelling(this, WriteType, CommandConstants.HEADLINE, CommandConstants.SIGNATURE);
        Localization.Add(KEY_PREFIX, Dialogue.Trim());
    }

    /// <summary>The letter ends the line, when the reader goes on.</summary>
    public override void Execute() => DisplayManager.DisplayWriteLetterDialogue(this);

    /// <summary>Whoever spoke meanwhile goes.</summary>
    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.EmptyStage();

    public override void FastComplete() => WriteLetterManager.Instance.AddCacheLetter(this);

    public override string ToString() => $"{Head}:{Dialogue}<#{KeyID}>";

    public override string ToString(string keyID) => $"{Head}:{keyID}".TrimEnd();

    private string Head => $"*{CommandConstants.WRITE_LETTER}{ANTLRUtility.ConvertLineParamDictionaryToString(parameters)}";
}
