using ShimSkiaSharp;
using ShimSkiaSharp.Editing;
using Svg.Skia;
using SKBitmap = SkiaSharp.SKBitmap;

namespace Fablet.Content.Tests;

public sealed class FilterAreasTests
{
    /// <summary>A blur as wide as the canvas, used in groups that are moved, turned and scaled, by lines, and within another blur.</summary>
    private const string Drawing = """
        <svg xmlns='http://www.w3.org/2000/svg' viewBox='0 -30 300 400' width='300' height='400'>
          <filter id='soft' filterUnits='userSpaceOnUse' x='0' y='-30' width='300' height='400'><feGaussianBlur stdDeviation='6'/></filter>
          <filter id='lit' filterUnits='userSpaceOnUse' x='-300' y='-300' width='900' height='900'>
            <feOffset in='SourceAlpha' dx='9' dy='14' result='o'/><feGaussianBlur in='o' stdDeviation='3' result='q'/><feFlood flood-color='#A24' result='f'/>
            <feComposite in='f' in2='q' operator='out' result='e'/><feComposite in='e' in2='SourceAlpha' operator='in' result='n'/>
            <feMerge><feMergeNode in='SourceGraphic'/><feMergeNode in='n'/></feMerge></filter>
          <g transform='translate(30 200) rotate(-20) scale(1.4)'>
            <g filter='url(#soft)'><rect x='20' y='10' width='30' height='60' fill='#284'/><path transform='translate(60 0)' d='M0 0L30 5L4 9' fill='none' stroke='#048' stroke-width='7'/></g>
          </g>
          <g filter='url(#lit)' transform='translate(150 20)'><circle r='30' fill='#FC8'/><g filter='url(#soft)'><circle cx='40' cy='40' r='20'/></g></g>
        </svg>
        """;

    [Fact]
    public void NarrowFiltersShowWhatWideOnesDo()
    {
        using var wide = new SKSvg();
        wide.FromSvg(Drawing);
        using var narrow = new SKSvg();
        narrow.FromSvg(Drawing);

        FilterAreas.Narrow(narrow.Model!);

        Assert.All(narrow.Model!.FindCommands<ClipRectCanvasCommand>(), static region => Assert.InRange(region.Rect.Width, 1, 200));
        using var expected = Draw(wide);
        using var drawn = Draw(narrow);
        Assert.Contains(expected.Pixels, static pixel => pixel.Alpha > 0);
        // Edges fall between pixels a little differently.
        Assert.InRange(expected.Bytes.Zip(drawn.Bytes, static (one, other) => Math.Abs(one - other)).Max(), 0, 12);
    }

    private static SKBitmap Draw(SKSvg drawing)
    {
        var picture = new SKBitmap(450, 600);
        using var canvas = new SkiaSharp.SKCanvas(picture);
        canvas.Scale(1.5f);
        canvas.Translate(0, 30);
        canvas.DrawPicture(drawing.RebuildFromModel());
        return picture;
    }
}
