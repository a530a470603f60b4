using System.Numerics;
using Quorvel;

/// <summary>How fast the game runs, ten times a second.</summary>
public sealed class FPSReportEvent : TamberGameEvent
{
    private static readonly FPSReportEvent Instance = new();

    private FPSReportEvent() { }

    public int FPS { get; private set; }

    /// <summary>Seconds.</summary>
    public float FrameTime { get; private set; }

    /// <summary>The same event every time.</summary>
    public static FPSReportEvent GetInstance(int fps, float frameTime)
    {
        (Instance.FPS, Instance.FrameTime) = (fps, frameTime);
        return Instance;
    }
}

/// <summary>Measures the frame rate, and shows it to developers and testers.</summary>
public sealed class RuntimeIndicator : Component
{
    private const int AverageFrameCount = 50;

    private readonly Queue<float> _latestFrameTimeList = new(AverageFrameCount);
    private float _sumOfLatestFrameTime;
    private Label? display;

    static RuntimeIndicator() => SimpleSingletons.Add(static () => EnableIndicator = false);

    /// <summary>This is a developer's or tester's game: the server says so, or the developer panel.</summary>
    public static bool EnableIndicator { get; set; }

    protected override void OnStart() => CallLater(0.01f, GetFPS, repeatEvery: 0.1f);

    private void GetFPS()
    {
        if (Time.RealDelta <= 0)
            return;
        if (_latestFrameTimeList.Count == AverageFrameCount)
            _sumOfLatestFrameTime -= _latestFrameTimeList.Dequeue();
        _latestFrameTimeList.Enqueue(Time.RealDelta);
        _sumOfLatestFrameTime += Time.RealDelta;
        var fps = (int)(1 / Time.RealDelta);
        TamberEventManager.Raise(FPSReportEvent.GetInstance(fps, Time.RealDelta));
        Show(fps, (int)(_latestFrameTimeList.Count / _sumOfLatestFrameTime));
    }

    private void Show(int fps, int average)
    {
        if (!EnableIndicator)
        {
            display?.Object.Parent!.Destroy();
            display = null;
            return;
        }
        display ??= MakeDisplay();
        display.Text = $"<color=white>Target FPS: <b>{GameLoop.TargetFrameRate}</b></color>   <color=green>FPS: {fps}</color>   <color=red>AVG FPS: {average}</color>";
    }

    private Label MakeDisplay()
    {
        var canvas = new SceneObject("Frame rate", Object).Add<Canvas>();
        canvas.SortingLayer = "Top Layer";
        canvas.Order = 1000;
        canvas.TakesPointer = false;
        // As small as the story's own buttons in wide windows.
        canvas.Match = 1;
        var ground = new SceneObject("Ground", canvas.Object).Add<Image>();
        ground.Fill = Color.Black;
        // The buttons of all views begin below it.
        ground.Box.Place(new Placement { Left = 0, Top = 0, Width = 560, Height = 40 });
        var label = new SceneObject("Text", ground.Object).Add<Label>();
        label.Size = 28;
        label.Wraps = false;
        label.Box.Size = new Vector2(540, 40);
        return label;
    }
}
