using Quorvel;

/// <summary>"*ModelZoom Close (Type SceneOnly)": another size of shot.</summary>
public sealed class LineModelZoom : Line
{
    public ModelZoomType ZoomType = ModelZoomType.ChangeAll;

    public override LineType Type => LineType.ModelZoom;

    public ModelZoom Size { get; private set; } = ModelZoom.Full;

    public bool IsMax => Size == ModelZoom.Full;

    /// <summary>In a replay: a speaker has come since, and the closer shot with them.</summary>
    public bool IsTaken { get; set; }

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lmodel_zoomContext)node;
        var size = ANTLRUtility.ReadName<ModelZoom>(statement.zoom_size().GetText());
        CustomDebugControl.Assert(size is not null, "[Script] Incorrect zoomSize : " + statement.zoom_size().GetText());
        Size = size ?? ModelZoom.Full;
        var parameters = ANTLRUtility.ReadParams(statement.model_zoom_params());
        var type = parameters.GetValueOrDefault(CommandConstants.TYPE);
        ZoomType = ANTLRUtility.ReadName<ModelZoomType>(type) ?? ModelZoomType.ChangeAll;
    }

    public override void Execute() => DisplayManager.DOModelZoom(this, EndExecute);

    public override void FastComplete() => Interpreter.CacheResourceLine(this);

    /// <summary>A wider shot is taken at once, a closer one with the next dialogue.</summary>
    public override void PrepareResource()
    {
        var direction = Interpreter.CacheLineManager.GetZoomDirection(Size);
        if (direction == CacheLineManager.ModelZoomDirection.Enlarge || (IsTaken && direction == CacheLineManager.ModelZoomDirection.Shrink))
            DisplayManager.DoModelZoomImmediately(Size, ZoomType);
        else
            DisplayManager.InstantModelZoom(this);
    }

    public override string ToString() => "*ModelZoom " + Size;
}
