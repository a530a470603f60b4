using Quorvel;

/// <summary>"*ModelZoom Close (Type SceneOnly)": another size of shot.</summary>
public sealed class LineModelZoom : Line
{
    public ModelZoomType ZoomType = ModelZoomType.ChangeAll;

    public override LineType Type => LineType.ModelZoom;

    public ModelZoom Size { get; private set; } = ModelZoom.Full;

    public bool IsMax => Size == ModelZoom.Full;

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lmodel_zoomContext)node;
        var size = ANTLRUtility.ReadName<ModelZoom>(statement.zoom_size().GetText());
        CustomDebugControl.Assert(size is not null, "[Script] Incorrect zoomSize : " + statement.zoom_size().GetText());
        Size = size ?? ModelZoom.Full;
        Params = ANTLRUtility.ReadParams(statement.model_zoom_params());
        var type = Params.GetValueOrDefault(CommandConstants.TYPE);
        ANTLRUtility.CheckName<ModelZoomType>(this, type);
        ZoomType = ANTLRUtility.ReadName<ModelZoomType>(type) ?? ModelZoomType.ChangeAll;
    }

    public override void Execute() => DisplayManager.DOModelZoom(this, EndExecute);

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Frame(this);

    public override void PrepareResource() => DisplayManager.DoModelZoomImmediately(Size, ZoomType);

    public override string ToString() => "*ModelZoom " + Size;
}
