using Quorvel;

namespace Fablet.GameTests;

/// <summary>Every story of the library arrives, opens from the lobby and is read to the end of its first chapter, whatever it asks on the way.</summary>
public sealed class LibraryTests
{
    [Theory]
    [InlineData("S002")]
    [InlineData("S003")]
    [InlineData("S004")]
    [InlineData("S005")]
    [InlineData("S006")]
    [InlineData("S007")]
    [InlineData("S008")]
    public void AStoryCanBeReadToItsEnd(string story)
    {
        using var game = new GameRun();
        game.Reader.Story = story;
        game.ReadToTheEnd();
        Assert.Equal(story, StoryDirector.Instance.StoryCode);
        Assert.DoesNotContain(game.World.Faults, static fault => fault.Contains("[StoryLoading]") || fault.Contains("[AssetBundleLoader]"));
    }
}
