using System.Text;

namespace Quorvel.Console;

/// <summary>The latest lines of the log over the game, the newest last.</summary>
public sealed class TolvaConsole : Component
{
    private const int Lines = 200;

    [Field] private SceneObject panel = null!;
    [Field] private Label text = null!;
    [Field] private ScrollView scroll = null!;

    private readonly Queue<string> lines = new();
    private bool isBehind;

    public void Show()
    {
        panel.SetActive(true);
        isBehind = true;
    }

    public void Hide() => panel.SetActive(false);

    public void Clear()
    {
        lock (lines)
            lines.Clear();
        isBehind = true;
    }

    protected override void OnCreate()
    {
        panel.SetActive(false);
        Log.Written += Add;
    }

    protected override void OnUpdate()
    {
        if (!isBehind || !panel.ActiveSelf)
            return;
        isBehind = false;
        var all = new StringBuilder();
        lock (lines)
            all.AppendJoin("<br>", lines);
        text.Text = all.ToString();
        Layout.RebuildNow(text.Object.Parent!);
        scroll.VerticalPosition = 0;
    }

    protected override void OnDestroy() => Log.Written -= Add;

    /// <summary>Any thread.</summary>
    private void Add(LogLine line)
    {
        var color = line.Level switch { LogLevel.Log => "#D9D3E8", LogLevel.Warning => "#FFD377", _ => "#F0705A" };
        lock (lines)
        {
            lines.Enqueue($"<color={color}>{RichText.Escape(line.Text)}</color>");
            while (lines.Count > Lines)
                lines.Dequeue();
        }
        isBehind = true;
    }
}
