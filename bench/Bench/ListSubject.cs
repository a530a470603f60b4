/*
 * Builds a scrolling list from a template and measures what it costs to fill it and to move it.
 * The template holds one cell, and Measure copies it under the same parent, so the copies join the
 * column. The figures build on each other: Scroll moves the list that the first figure has filled,
 * so their order matters.
 */
using Fablet.Engine;

namespace Fablet.Bench;

/// <summary>A long list, as the shelves and comments of the lobby are, while a finger moves it.</summary>
public sealed class ListSubject : ISubject
{
    private const int Cells = 300, Frames = 60;

    private const string Template = """
        <scroll name="List" stretch="0">
          <RectMask/>
          <column name="Content" top="0" left="0" right="0" spacing="20" padding="20 20 20 20">
            <SizeFitter height="Preferred"/>
            <button name="Cell" height="220" fill="#FBF4E6" radius="32" shadow="8 9 #1B1A3360">
              <LayoutElement preferredHeight="220"/>
              <image name="Cover" left="20" top="20" width="140" height="180" radius="24" fill="#5B3F77"/>
              <label name="Title" left="190" top="20" right="20" size="40" align="Left"/>
              <label name="Words" left="190" top="80" right="20" size="28" align="Left" text="Every harbour has one night it would rather forget."/>
              <row name="Tags" left="190" bottom="20" right="20" height="50" spacing="10"><label text="Mystery"/><label text="Island"/></row>
            </button>
          </column>
        </scroll>
        """;

    public string Name => "list";

    public IEnumerable<Figure> Measure()
    {
        using var host = new HeadlessHost();
        host.ShowFrames();
        var view = ViewReader.Read(Template, "list", new ViewContext(), out _).Instantiate(new SceneObject("canvas").Add<Canvas>().Object);
        var list = view.Get<ScrollView>()!;
        list.Content = view.Find("Content")!.Box;
        var cell = view.FindDeep("Cell")!;
        // The step belongs to the measured action, because the figure has to hold the first frame
        // with the new cells as well as the copying. With the pattern itself the column has 301
        // cells.
        yield return new($"{Cells} new cells, until they are on screen", Figure.Time(() =>
        {
            for (var i = 0; i < Cells; i++)
                cell.Instantiate(cell.Parent).Find("Title")!.Get<Label>()!.Text = $"Story {i}";
            host.Step();
        }), 500);

        // One pass that isn't measured, so that work done only on the first move stays out of both
        // figures below.
        Scroll();
        var before = GC.GetAllocatedBytesForCurrentThread();
        yield return new("a frame while it moves", Figure.Time(Scroll) / Frames, 16);
        yield return new("memory that such a frame takes", (GC.GetAllocatedBytesForCurrentThread() - before) / (double)Frames, 10_000, "bytes");

        void Scroll()
        {
            for (var i = 0; i < Frames; i++)
            {
                // Goes from 1 down to 1 - 59/60, about 0.017, so each of the 60 frames has a new
                // position.
                list.VerticalPosition = 1 - i / (float)Frames;
                host.Step();
            }
        }
    }
}
