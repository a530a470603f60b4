using System.Numerics;

namespace Quorvel.UI;

/// <summary>How far an elastic scroll view can be pulled beyond each edge, and its window.</summary>
public sealed class UIElasticScrollViewData : Component
{
    [Field] public float LeftWidth = 50;
    [Field] public float RightWidth = 50;
    [Field] public float UpWidth = 100;
    [Field] public float DownWidth = 50;

    /// <summary>The part of the content that shows.</summary>
    [Field("windowRect")] public UIRect? WindowRect;
}

/// <summary>A scroll view whose content can be pulled only a little way beyond its edges.</summary>
public sealed class UIElasticScrollView : ScrollView
{
    private UIElasticScrollViewData? data;

    protected override void OnStart()
    {
        data = Get<UIElasticScrollViewData>();
        if (Content is not null)
            Content.AnchoredPosition = Vector2.Zero;
        Movement = ScrollMovement.Elastic;
    }

    public void Clear() { }

    public override void OnDrag(PointerEvent pointer)
    {
        base.OnDrag(pointer);
        if (data is null || Content is not { } content)
            return;
        var window = (data.WindowRect ?? Viewport).Size;
        var position = content.AnchoredPosition;
        if (Horizontal)
            position.X = Math.Clamp(position.X, Math.Min(window.X - content.Width, 0) - data.RightWidth, data.LeftWidth);
        if (Vertical)
            position.Y = Math.Clamp(position.Y, -data.UpWidth, Math.Max(content.Height - window.Y, 0) + data.DownWidth);
        content.AnchoredPosition = position;
    }
}
