using System.Text.RegularExpressions;
using Fablet.Engine;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>Every story of the library arrives, opens from the lobby and is read to the end of its last chapter, whatever it asks on the way.</summary>
public sealed partial class LibraryTests
{
    [Theory]
    [InlineData("S001", 4)]
    [InlineData("S002", 2)]
    [InlineData("S003", 3)]
    [InlineData("S004", 2)]
    [InlineData("S005", 2)]
    [InlineData("S006", 3)]
    [InlineData("S007", 3)]
    [InlineData("S008", 2)]
    public void AStoryCanBeReadToItsEnd(string story, int chapters)
    {
        // All other tests read English.
        using var game = new GameRun(language: "fr-FR");
        game.Reader.Story = story;
        var ids = new HashSet<string>();
        game.OnPage = _ => ids.UnionWith(Scenes.FindAll<Label>().Select(static label => label.Text).Where(static text => TextId().IsMatch(text)));
        game.ReadUntil(() => PlayerDataManager.Instance.HasCompletedStory(story));
        Assert.Equal(chapters, StoryDirector.Instance.ChapterIndex);
        Assert.Empty(game.World.Faults);
        Assert.Empty(ids);
    }

    /// <summary>What stands in a chapter's script for its texts.</summary>
    [GeneratedRegex(@"^[A-Z]+_\d+$")]
    private static partial Regex TextId();
}
