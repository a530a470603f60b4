using ShimSkiaSharp;

namespace Fablet.Content;

/// <summary>
/// Keeps a drawing's filters to where their shapes are. Authors let a blur cover the whole canvas, so that no shape is cut off. Drawn like that,
/// each of the many shapes with a blur would get a layer of the canvas's size.
/// </summary>
internal static class FilterAreas
{
    /// <summary>What the picture shows stays the same.</summary>
    public static void Narrow(SKPicture picture)
    {
        var commands = picture.Commands!;
        for (var index = 1; index < commands.Count; index++)
            if (commands[index] is SaveLayerCanvasCommand { Paint.ImageFilter: { } filter } && commands[index - 1] is ClipRectCanvasCommand region
                && Of(filter) is { } area)
                commands[index - 1] = region with { Rect = Common(region.Rect, area) };
    }

    /// <summary>Null: perhaps everywhere.</summary>
    private static SKRect? Of(SKImageFilter? filter) => filter switch
    {
        PictureImageFilter { Picture: { } source } => Of(source),
        ColorFilterImageFilter { Input: { } input } => Of(input),
        // Three times the deviation is as far as a blur goes.
        BlurImageFilter blur => Of(blur.Input) is { } area ? Grown(area, 3 * blur.SigmaX + 1, 3 * blur.SigmaY + 1) : null,
        OffsetImageFilter offset => Of(offset.Input) is { } area ? SKRect.Create(area.Left + offset.Dx, area.Top + offset.Dy, area.Width, area.Height) : null,
        MergeImageFilter { Filters: { } parts } => Of(parts.Select(Of)),
        BlendModeImageFilter { Mode: SKBlendMode.SrcIn } both => Of(both.Foreground) is not { } shown ? Of(both.Background)
            : Of(both.Background) is { } mask ? Common(shown, mask) : shown,
        BlendModeImageFilter { Mode: SKBlendMode.SrcOut } both => Of(both.Foreground),
        _ => null,
    };

    private static SKRect? Of(SKPicture picture)
    {
        var areas = new List<SKRect?>();
        var matrix = SKMatrix.Identity;
        var saved = new Stack<SKMatrix>();
        foreach (var command in picture.Commands!)
            switch (command)
            {
                case SaveLayerCanvasCommand { Paint.ImageFilter: { } filter }:
                    areas.Add(Of(filter) is { } area ? matrix.MapRect(area) : null);
                    saved.Push(matrix);
                    break;
                case SaveCanvasCommand or SaveLayerCanvasCommand:
                    saved.Push(matrix);
                    break;
                case RestoreCanvasCommand:
                    matrix = saved.Pop();
                    break;
                case SetMatrixCanvasCommand set:
                    matrix = set.TotalMatrix;
                    break;
                case DrawPathCanvasCommand { Path: { } path, Paint: { } paint }:
                    var reach = paint.Style == SKPaintStyle.Fill ? 0 : Math.Max(1, paint.StrokeWidth) * Math.Max(1, paint.StrokeMiter / 2);
                    areas.Add(matrix.MapRect(Grown(path.Bounds, reach, reach)));
                    break;
                // These only take away.
                case ClipRectCanvasCommand or ClipPathCanvasCommand:
                    break;
                default:
                    return null;
            }
        return Of(areas);
    }

    private static SKRect? Of(IEnumerable<SKRect?> parts)
    {
        SKRect? all = null;
        foreach (var part in parts)
        {
            if (part is not { } more)
                return null;
            all = all is { } area ? SKRect.Union(area, more) : more;
        }
        return all;
    }

    private static SKRect Grown(SKRect area, float x, float y) => new(area.Left - x, area.Top - y, area.Right + x, area.Bottom + y);

    private static SKRect Common(SKRect one, SKRect other)
    {
        var (left, top) = (Math.Max(one.Left, other.Left), Math.Max(one.Top, other.Top));
        return new SKRect(left, top, Math.Max(left, Math.Min(one.Right, other.Right)), Math.Max(top, Math.Min(one.Bottom, other.Bottom)));
    }
}
