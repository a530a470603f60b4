using Quorvel;

namespace Fablet.GameTests;

/// <summary>Every story of the library arrives, opens from the lobby and is read to the end of its last chapter, whatever it asks on the way.</summary>
public sealed class LibraryTests
{
    [Theory]
    [InlineData("S001", 3)]
    [InlineData("S002", 1)]
    [InlineData("S003", 2)]
    [InlineData("S004", 1)]
    [InlineData("S005", 1)]
    [InlineData("S006", 2)]
    [InlineData("S007", 2)]
    [InlineData("S008", 1)]
    public void AStoryCanBeReadToItsEnd(string story, int chapters)
    {
        using var game = new GameRun();
        // All other tests read English.
        game.World.Device.DeviceLanguage = "fr";
        game.Reader.Story = story;
        game.ReadUntil(() => StoryDirector.Instance is { } director && director.StoryCode == story && director.ChapterIndex == chapters && director.IsEnding() && game.Pages is [.., "end"]);
        // Which values a story asks for depends on the way through it.
        Assert.DoesNotContain(game.World.Faults, static fault => !fault.StartsWith("Does not contain attribute"));
    }
}
