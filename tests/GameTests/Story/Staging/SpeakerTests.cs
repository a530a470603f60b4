namespace Fablet.GameTests;

/// <summary>How speakers come and go in plain reading.</summary>
public sealed class SpeakerTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void SpeakersComeInFromTheirSideAndTakeTurns()
    {
        stage.Say("Anna{Position Left}: You came!");
        Assert.Equal("Anna > -5 alpha 0", OnStage());
        Assert.False(stage.Characters.CharacterMoveOver);
        stage.World.Host.Run(0.6f);
        // Half of half the visible width.
        Assert.Equal("Anna > -2.7 alpha 1", OnStage());
        Assert.True(stage.Characters.CharacterMoveOver);
        Assert.False(stage.Display.IsInDialogTween);

        // She leaves on her side while he comes in on his, looking at her.
        stage.Say("Theo: So did you.");
        stage.World.Host.Run(0.1f);
        Assert.Matches("^Anna > -3.*, Theo < 5 alpha 0$", OnStage());
        stage.World.Host.Run(0.6f);
        Assert.Equal("Theo < 2.7 alpha 1", OnStage());

        // From the other side he turns where he stands.
        stage.Say("Theo{Position Left}: Look.");
        stage.World.Host.Run(0.1f);
        Assert.Equal("Theo > 2.7 alpha 1", OnStage());

        stage.Say("Narrator: Nobody looks.");
        stage.World.Host.Run(0.5f);
        Assert.Equal("", OnStage());
    }

    [Fact]
    public void WhoeverIsCalledBackWhileLeavingStays()
    {
        stage.Say("Anna{Position Left}: Wait.");
        stage.World.Host.Run(0.6f);
        stage.Say("Theo: No.");
        stage.World.Host.Run(0.1f);
        stage.Say("Anna{Position Left}: Wait!");
        stage.World.Host.Run(1);
        Assert.Equal("Anna > -2.7 alpha 1", OnStage());
    }

    [Theory]
    [InlineData("MC{DisplayMode Invisible}: Who is there?", "")]
    [InlineData("Nobody: Me.", "Nobody < 2.7 alpha 1")]
    public void SomeSpeakersHaveNoFigureAndTheStoryGoesOn(string line, string expected)
    {
        stage.Say(line);
        stage.World.Host.Run(0.6f);
        Assert.Equal(expected, OnStage());
        Assert.False(stage.Display.IsInDialogTween);
    }

    private string OnStage() => string.Join(", ", stage.Characters.CharacterStorage.GetAllCharacters().Where(static character => character.Object.ActiveInHierarchy)
        .Select(static character => $"{character.CharName} {(character.Object.LocalScale.X < 0 ? '<' : '>')} {character.Object.LocalPosition.X:0.#} alpha {character.Alpha:0.#}"));
}
