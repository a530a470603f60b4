using Fablet.Engine;

namespace Fablet.Content.Tests;

public sealed class FigurePreviewTests
{
    [Theory]
    [InlineData("Anna", true)]
    [InlineData("MC", false)] // the reader sees through her eyes
    public void AFigureCanBeLookedAtOutsideOfItsStory(string name, bool isSeen)
    {
        var faults = new List<string>();
        Log.Written += Listen;
        var file = Path.Combine(AppContext.BaseDirectory, $"{name}.png");
        Assert.Equal(isSeen, new Previewer(ProjectFolder.ServedContent).Save($"Stories/CharacterConfig/S001/S001_{name}.cfg", file));
        Log.Written -= Listen;
        Assert.Equal(isSeen ? 0 : 1, faults.Count);

        void Listen(LogLine line)
        {
            if (line.Level >= LogLevel.Error)
                faults.Add(line.Text);
        }
    }
}
