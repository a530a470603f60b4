/// <summary>"*SendPicture Anna (File cat|Cost Diamond 5) #Picture_D001_cat": a picture or video in a chat.</summary>
public sealed class LineSendImage : Line, ILineTagged
{
    private string command = "";
    private string? displayName;
    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.SendImage;

    public string? Tag { get; set; }

    public string TagType => "SendImage";

    /// <summary>The sender.</summary>
    public string IDName { get; private set; } = "";

    public bool IsMC => IDName == CommandConstants.MC;

    public bool HasDisplayName => displayName is not null;

    public string DisplayName => displayName ?? IDName;

    public string FileName { get; private set; } = "";

    /// <summary>"Default" for a free picture.</summary>
    public string CostType { get; private set; } = CommandConstants.DEFAULT;

    public int CostAmount { get; private set; }

    public SendImageType SendImageType => command == CommandConstants.SEND_VIDEO ? SendImageType.Video : SendImageType.Picture;

    public string? Mode { get; private set; }

    public CrossType VideoType { get; private set; }

    public string? VideoName { get; private set; }

    public string? VideoName2 { get; private set; }

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lsend_imageContext)node;
        command = statement.send_image().GetText();
        Tag = statement.tag().GetText();
        IDName = statement.name().GetText();
        if (statement.display_name() is { } name)
            displayName = ANTLRUtility.ReadName(name.name());
        parameters = ANTLRUtility.ReadParams(statement.send_image_param());
        FileName = parameters.GetValueOrDefault(CommandConstants.FILE, "");
        if (FileName == "")
            ScriptFaults.Report(this, "[SendImage] There is no picture to send", "Which picture is missing: \"(File ...)\".");
        ANTLRUtility.CheckName<CrossType>(this, parameters.GetValueOrDefault(CommandConstants.TYPE));
        ANTLRUtility.CheckSpelling(this, parameters.GetValueOrDefault(CommandConstants.MODE), "NotClickable");
        if (parameters.TryGetValue(CommandConstants.COST, out var cost))
        {
            if (!ANTLRUtility.TryReadPrice(this, cost, out var currency, out var amount))
                return;
            (CostType, CostAmount) = (currency, amount);
        }
        Mode = parameters.GetValueOrDefault(CommandConstants.MODE);
        VideoType = ANTLRUtility.ReadCrossType(parameters);
        VideoName = parameters.GetValueOrDefault(CommandConstants.NAME);
        VideoName2 = parameters.GetValueOrDefault(CommandConstants.SECONDNAME);
    }

    public bool NeedChange() => VideoType != CrossType.Empty;

    public bool NeedGenderChoose() => Director.NeedGenderChoose(VideoType);

    /// <summary>The chat ends the line, when the reader goes on.</summary>
    public override void Execute()
    {
        StoryUtility.TrackTagEvent(Tag);
        DisplayManager.DisplayChatImage(this);
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.KeepIn<LineGroupChat>(this);

    public override void PrepareResource() => DisplayManager.InstantDisplayChatImage(this);

    public override string ToString()
    {
        var written = ANTLRUtility.ConvertLineParamDictionaryToString(parameters,
            (name, value) => name == CommandConstants.COST ? $"{CostType} {CostAmount}" : value);
        return $"*{command} {IDName}{(HasDisplayName ? $" [{displayName}]" : "")} {written} #{Tag}";
    }
}
