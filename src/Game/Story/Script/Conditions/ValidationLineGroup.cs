using Quorvel;

/// <summary>Tells writers what an If block lacks.</summary>
public static class ValidationLineGroup
{
    public static void ValidateLineGroupIf(LineGroupIf group)
    {
        // Named by its first line, which an empty branch lacks.
        var prefix = $"{group.Routes[0].LineChildren.FirstOrDefault() ?? group.LineIfs.FirstOrDefault()} 所在的 {group} 当中,";
        ValidateListLineIfs(group.LineIfs, prefix);
        ValidateTag(group, prefix);
    }

    public static void ValidateListLineIfs(List<LineIf> lines, string prefix) =>
        CustomDebugControl.Assert(lines.Count(line => line.Command == CommandConstants.IF) == 1, prefix + "有不等于1个*If");

    public static void ValidateTag(LineGroupIf group, string prefix)
    {
        if (group.Tag == "")
            ScriptFaults.Report(group, prefix + "缺少井号开头的Tag", ScriptFaults.NeedsTag);
    }
}
