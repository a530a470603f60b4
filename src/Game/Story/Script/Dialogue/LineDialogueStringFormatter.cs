/// <summary>Writes a dialogue line back.</summary>
public sealed class LineDialogueStringFormatter(LineDialogue line)
{
    /// <summary>Everything up to the colon.</summary>
    public string PreDialogue => line.IDName + Params + DisplayName + Emotion + TalkingMode + ":";

    private string Params
    {
        get
        {
            var parameters = new LineParamsFormatter();
            if (!line.IsDefaultEnterPositionSettings())
                parameters.Append(CommandConstants.POSITION,
                    line.EnterPosition == DialoguePosition.Center ? CommandConstants.MIDDLE : line.EnterPosition.ToString());
            if (line.DisplayMode != DialogueDisplayMode.Default)
                parameters.Append(CommandConstants.DISPLAY_MODE, line.DisplayMode.ToString());
            if (line.CharacterState != CharacterState.None)
                parameters.Append(CommandConstants.STATE, line.CharacterState.ToString());
            return parameters.OutputUsingFormat("{", "|", "}");
        }
    }

    private string DisplayName => line.DisplayName == "" || line.DisplayName == line.IDName ? "" : $"[{line.DisplayName}]";

    private string Emotion => line.Emotion is "" or CommandConstants.LOW_DEFAULT ? "" : $"({line.Emotion})";

    private string TalkingMode
    {
        get
        {
            if (line.TalkingMode == "" && line.TalkingPosition == "")
                return "";
            var mode = line.TalkingMode == "" ? CommandConstants.TALK : line.TalkingMode;
            return line.TalkingPosition == "" ? "|" + mode : $"|{mode}_{line.TalkingPosition}";
        }
    }

    public string OutputLongFormat() => $"{PreDialogue} {line.RawDialogue}{ANTLRUtility.KeyIDMark(line.Key_ID)}";

    public string OutputMinFormat(string dialogID) => $"{PreDialogue} {dialogID}";
}
