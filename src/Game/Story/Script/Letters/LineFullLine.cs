/// <summary>One line in the body of a letter or an article.</summary>
public sealed class LineFullLine : Line
{
    public const string KEY_PREFIX = "FULL_LINE";

    // Stands for "*", which would end the body.
    private const char HeavyAsterisk = '\u2731';

    public override LineType Type => LineType.FullLine;

    public string LineContent => Localization.Text(KEY_PREFIX);

    public string Key_ID => Localization.Key(KEY_PREFIX);

    /// <summary>What readers see of a line as it is written.</summary>
    public static string AsShown(string written) => written.Trim().Replace(HeavyAsterisk, '*');

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var text = ((FabletGrammar.Lfull_lineContext)node).full_line().GetText();
        if (text.StartsWith("//"))
            ScriptFaults.Warn(this, "[Script] A letter shows its remark", "Readers would see this: a letter or an article holds no remarks. Write it above the line that begins it.");
        Localization.Add(KEY_PREFIX, AsShown(text));
    }

    /// <summary>The letter or article ends the line, when it stands there.</summary>
    public override void Execute() => DisplayManager.UIManager.AddLetterLine(this);

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        if (!screen.KeepIn<LineGroupLetter>(this))
            screen.KeepIn<LineGroupArticle>(this);
    }

    public override void PrepareResource() => DisplayManager.UIManager.InstantAddLetterLine(GetDisplayText());

    public string GetDisplayText() => ANTLRUtility.InsertCustomAttributes(LineContent) ?? "";

    protected override string GetTranslateContent() => Translate(GetDisplayText());

    public override string ToString() => LineContent.Replace('*', HeavyAsterisk) + ANTLRUtility.KeyIDMark(Key_ID);

    public override string ToString(string keyID) => keyID;
}
