/// <summary>"*AddAnim (File sunrise)" to "*RemoveAnim": an animated background.</summary>
public sealed class LineAnim() : LineStartEnd(CommandConstants.ADD_ANIM, CommandConstants.REMOVE_ANIM)
{
    /// <summary>
    /// Stays empty for the end statement, because Init returns before it reads any.
    /// </summary>
    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.Anim;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        // Both statements share this class. What isn't the start must be the end, or the cast
        // below throws.
        if (node is not FabletGrammar.Ladd_animContext start)
        {
            command = ((FabletGrammar.Lremove_animContext)node).remove_anim().GetText();
            return;
        }
        command = start.add_anim().GetText();
        parameters = ANTLRUtility.ReadParams(start.anim_params());
        ANTLRUtility.CheckName<CrossType>(this, parameters.GetValueOrDefault(CommandConstants.TYPE));
        // A missing file is reported but doesn't stop the block, which then gets an empty
        // Filename.
        if (!parameters.ContainsKey(CommandConstants.FILE))
            ScriptFaults.Report(this, "Line Anim less FileName", "Which background is missing: \"(File ...)\".");
    }

    /// <summary>
    /// RootLineGroup calls this for a start statement. Passing this statement as parent gives the
    /// block its text and position.
    /// </summary>
    public override LineGroup CreateLineGroup() => new LineGroupAnim(this)
    {
        Filename = parameters.GetValueOrDefault(CommandConstants.FILE, ""),
        AnimType = ANTLRUtility.ReadCrossType(parameters),
        Name = parameters.GetValueOrDefault(CommandConstants.NAME, ""),
        Name2 = parameters.GetValueOrDefault(CommandConstants.SECONDNAME, ""),
    };

    /// <summary>
    /// True for a cross type other than Empty.
    /// </summary>
    public bool NeedChange() => ANTLRUtility.ReadCrossType(parameters) != CrossType.Empty;

    public bool NeedGenderChoose() => Director.NeedGenderChoose(ANTLRUtility.ReadCrossType(parameters));

    /// <summary>
    /// The end has no parameters to write. TrimEnd drops the blank that remains when a start has
    /// none either.
    /// </summary>
    public override string ToString() =>
        IsStart() ? $"*{command} {ANTLRUtility.ConvertLineParamDictionaryToString(parameters)}".TrimEnd() : "*" + command;
}
