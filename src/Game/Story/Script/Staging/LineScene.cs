/// <summary>"*Scene (Position Middle|ModelZoom Half) park": another background.</summary>
public sealed class LineScene : Line
{
    // "LowHalf" does not begin with "Half", so the order is free.
    private static readonly ModelZoom[] Sizes = Enum.GetValues<ModelZoom>();

    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.Scene;

    public string SceneName { get; set; } = "";

    /// <summary>Where the camera begins: one of <see cref="CommandConstants.CAMERA_MOVE_DIRECTIONS"/>.</summary>
    public string Position { get; set; } = CommandConstants.LEFT;

    /// <summary>Seconds.</summary>
    public float AnimDuration { get; set; } = 1;

    /// <summary>Of the mask between the two backgrounds, as in HTML. Null for the usual one.</summary>
    public string? Color { get; set; }

    /// <summary>Taken when the new background stands.</summary>
    public ModelZoom ZoomSize { get; set; } = ModelZoom.Full;

    public ModelZoomType ZoomType { get; set; } = ModelZoomType.ChangeAll;

    public SceneSwitchType switchType { get; set; } = SceneSwitchType.Fade;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LsceneContext)node;
        SceneName = statement.filename().GetText();
        parameters = ANTLRUtility.ReadParams(statement.scene_params());
        foreach (var (name, value) in parameters)
        {
            switch (name)
            {
                case CommandConstants.POSITION: Position = value; break;
                case CommandConstants.TIME: ReadTime(value); break;
                case CommandConstants.COLOR: ReadColor(value); break;
                case CommandConstants.MODEL_ZOOM: ReadModelZoom(value); break;
                case CommandConstants.TYPE: ReadSwitchType(value); break;
            }
        }
    }

    public override void Execute() => DisplayManager.RefreshBG(this, IfStillHere(() =>
    {
        DisplayManager.DoModelZoomImmediately(ZoomSize, ZoomType);
        EndExecute();
    }));

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Enter(this);

    public override void PrepareResource()
    {
        DisplayManager.InstantRefreshBG(this);
        DisplayManager.DoModelZoomImmediately(ZoomSize, ZoomType);
    }

    public override string ToString()
    {
        var written = ANTLRUtility.ConvertLineParamDictionaryToString(parameters,
            (name, value) => name == CommandConstants.MODEL_ZOOM ? $"{ZoomSize} {ZoomType}" : value);
        return $"*Scene {written}".TrimEnd() + " " + SceneName;
    }

    private void ReadTime(string value)
    {
        if (ANTLRUtility.TryParseNumber(value, out var seconds))
            AnimDuration = seconds;
        else
            ScriptFaults.Report(this, $"[LineScene] {value} is no time", $"\"{value}\" is no number of seconds.");
    }

    private void ReadColor(string value)
    {
        if (ANTLRUtility.TryReadColor(value, out _))
            Color = value;
        else
            ScriptFaults.Report(this, "[Script] invalid color: " + value, $"\"{value}\" is no colour that HTML has a name for, such as navy.");
    }

    // "Half SceneOnly" comes without the blank.
    private void ReadModelZoom(string value)
    {
        var size = Array.Find(Sizes, size => value.StartsWith(size.ToString(), StringComparison.Ordinal));
        if (size == default)
        {
            ScriptFaults.Report(this, "[Scene Zoom] error zoom size!! " + value, ANTLRUtility.NoMemberOf<ModelZoom>(value));
            return;
        }
        ZoomSize = size;
        var rest = value[size.ToString().Length..];
        if (rest == "")
            ZoomType = ModelZoomType.CharacterOnly;
        else if (ANTLRUtility.ReadName<ModelZoomType>(rest) is { } type)
            ZoomType = type;
        else
            ScriptFaults.Report(this, "[Scene Zoom] error zoom type!! " + rest, ANTLRUtility.NoMemberOf<ModelZoomType>(rest));
    }

    private void ReadSwitchType(string value)
    {
        if (ANTLRUtility.ReadName<SceneSwitchType>(value) is { } type)
            switchType = type;
        else
            ScriptFaults.Report(this, "[Scene Zoom] error switch Type!! " + value,
                ANTLRUtility.NoMemberOf<SceneSwitchType>(value));
    }
}
