using System.Numerics;
using Fablet.Engine;

namespace Fablet.EngineTests.UI;

public sealed class LayoutTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly SceneObject page = new SceneObject("page").Add<Canvas>().Object;

    public void Dispose() => host.Dispose();

    [Fact]
    public void AColumnGrowsWithItsTextsAndPutsOneBelowTheOther()
    {
        var column = NewColumn(page, 400);
        var text = NewLabel(column, "one line");
        var picture = new SceneObject("picture", column).Add<Image>();
        picture.Box.Size = new Vector2(120, 80);
        Layout.RebuildNow(column);
        var oneLine = text.Box.Height;
        Assert.Equal(20 + oneLine + 10 + 80 + 20, column.Box.Height, 2);
        Assert.Equal(120, picture.Box.Width);

        text.Text = "a text that is far too long for one single line of this narrow column";
        host.Step();
        Assert.True(text.Box.Height >= 2 * oneLine);
        Assert.Equal(-20 - text.Box.Height - 10, picture.Box.OffsetMax.Y, 2);

        picture.Object.SetActive(false);
        host.Step();
        Assert.Equal(40 + text.Box.Height, column.Box.Height, 2);
    }

    [Fact]
    public void AnInactiveViewCanBeMeasuredBeforeItIsShown()
    {
        var bubble = new SceneObject("bubble", page, active: false);
        var column = NewColumn(bubble, 300);
        NewLabel(column, "words enough to need several lines in a bubble of this width");
        Layout.RebuildNow(column);
        Assert.True(column.Box.Height > 120);
    }

    [Fact]
    public void WhatIsTiedToAnEdgeGrowsAwayFromIt()
    {
        var column = NewColumn(page, 300);
        column.Box.Place(new Placement { Top = 50, Left = 40, Width = 300 });
        for (var i = 0; i < 3; i++)
        {
            NewLabel(column, "another line");
            host.Step();
            Assert.Equal(40, column.Box.OffsetMin.X, 2);
            Assert.Equal(-50, column.Box.OffsetMax.Y, 2);
        }
    }

    [Fact]
    public void ARowSharesWhatIsLeftAndShrinksEvenlyWhenThereIsTooLittle()
    {
        var row = new SceneObject("row", page).Add<HorizontalLayout>();
        row.Box.Size = new Vector2(600, 100);
        var parts = new[] { (Min: 50f, Preferred: 100f, Flexible: 0f), (50, 100, 1), (50, 200, 3) }.Select(wish =>
        {
            var part = new SceneObject("part", row.Object).Add<LayoutElement>();
            (part.MinWidth, part.PreferredWidth, part.FlexibleWidth) = wish;
            return part.Box;
        }).ToArray();
        host.Step();
        Assert.Equal([100, 150, 350], parts.Select(part => part.Width));

        row.Box.Width = 275;
        host.Step();
        Assert.Equal([75, 75, 125], parts.Select(part => part.Width));
        Assert.Equal(275, parts[2].OffsetMax.X, 2);
    }

    [Fact]
    public void AGridBreaksWhereItsWidthEndsAndNothingIsPlacedTwice()
    {
        var grid = new SceneObject("grid", page).Add<GridLayout>();
        grid.Box.Size = new Vector2(350, 500);
        grid.Spacing = new Vector2(10, 20);
        var cells = Enumerable.Range(0, 5).Select(_ => new SceneObject("cell", grid.Object).Box).ToArray();
        var outsider = new SceneObject("outsider", grid.Object).Add<LayoutElement>();
        outsider.IgnoreLayout = true;
        host.Step();
        Assert.Equal(new Vector2(110, -220), new Vector2(cells[4].OffsetMin.X, cells[4].OffsetMin.Y));
        Assert.Equal(Vector2.Zero, outsider.Box.AnchoredPosition);
        grid.FillsRows = true;
        host.Step();
        Assert.Equal([100, 210], cells[3..].Select(static cell => cell.Width));

        // What nobody changed is left alone, even where somebody moved it by hand.
        cells[4].AnchoredPosition = Vector2.Zero;
        host.Step();
        Assert.Equal(Vector2.Zero, cells[4].AnchoredPosition);
        cells[0].Object.Destroy();
        host.Step();
        Assert.Equal(new Vector2(0, -220), cells[4].OffsetMin);

        (grid.Few, grid.FewCellSize) = (4, new Vector2(170, 200));
        host.Step();
        Assert.Equal(new Vector2(180, -420), cells[4].OffsetMin);
    }

    private static SceneObject NewColumn(SceneObject parent, float width)
    {
        var column = new SceneObject("column", parent).Add<VerticalLayout>();
        column.Padding = new Vector4(20);
        column.Spacing = 10;
        column.Box.Width = width;
        column.Object.Add<SizeFitter>().Height = FitMode.Preferred;
        return column.Object;
    }

    private static Label NewLabel(SceneObject parent, string text)
    {
        var label = new SceneObject("label", parent).Add<Label>();
        label.Text = text;
        return label;
    }
}
