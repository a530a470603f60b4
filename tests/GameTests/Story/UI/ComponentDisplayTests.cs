using Fablet.Engine;

namespace Fablet.GameTests;

/// <summary>Panels that show something closely, and may ask about it.</summary>
public sealed class ComponentDisplayTests : IDisposable
{
    private readonly ReadingScreen screen = new(story: "S003");

    public void Dispose() => screen.Dispose();

    [Theory]
    [InlineData("TapToContinue")]
    [InlineData("BottomBanner")]
    [InlineData("BottomText")]
    public void ATapGoesOnOnceThePictureHasBeenSeen(string operation)
    {
        screen.Read("*StartComponentDisplay", "#DisplayModule (File dictionary)", $"#OperationModule (Type {operation}|Title There’s one word underlined in it, three times.)", "*EndComponentDisplay", "Narrator: Done.");
        screen.Run(0.9f);
        screen.Tap();
        screen.Run(1);
        Save(operation);
        Assert.Equal("", screen.Text);
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AButtonLeadsCloserAndOn(bool byKey)
    {
        screen.Read("*StartComponentDisplay", "#DisplayModule (File dictionary)", "#OperationModule (Type MiddleTap)", "*EndComponentDisplay", "Narrator: Done.");
        screen.Run(2);
        for (var i = 0; i < 3; i++)
        {
            Assert.Equal("", screen.Text);
            if (byKey)
                screen.World.Host.Press(Key.Enter);
            else
                screen.Tap(screen.Button("Next")!);
            screen.Run(1);
        }
        Assert.Equal("Done.", screen.Text);
    }

    [Fact]
    public void WhoHesitatesBeforeAPictureGetsTheUsualAnswer()
    {
        screen.Read("*StartComponentDisplay", "#DisplayModule (File dictionary)", "#OperationModule (Type MultiChoice|Title Whose hand is it?)",
            "*StartComponentChoice (Time 4|Default B)", "#Choice_hand", "A. Mine", "B. His", "A", "Narrator: A", "B", "Narrator: B", "*EndComponentChoice", "*EndComponentDisplay");
        screen.Run(4);
        Save("timed");
        screen.Run(4);
        Assert.Equal("B", screen.Text);
        Assert.Empty(screen.World.Faults);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ThePictureIsAskedAbout(bool leaves)
    {
        string[] lines = ["*StartComponentDisplay", "#DisplayModule (File dictionary)", "#OperationModule (Type MultiChoice|Title Whose hand is it?)",
            "*StartComponentChoice", "#Choice_hand", "A. Mine", "B. Somebody’s who can spell", "A", "Narrator: A", "B", "Narrator: B", "*EndComponentChoice", "*EndComponentDisplay", "Narrator: Done."];
        screen.Read(lines);
        if (leaves)
            screen.Read(lines);
        screen.Run(3);
        Save("asked");
        screen.Tap(screen.Button("Option2")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "B"), string.Join('\n', screen.World.Faults));
        if (leaves)
        {
            screen.Read(lines);
            screen.Run(3);
            Assert.Equal(("B", null), (screen.Text, screen.Button("Option1")));
        }
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
    }

    [Fact]
    public void AQuestionWithoutAnswersIsPassedOver()
    {
        screen.Read("*StartComponentDisplay", "#DisplayModule (File dictionary)", "#OperationModule (Type MultiChoice)", "*EndComponentDisplay", "Narrator: Done.");
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
    }

    /// <summary>The answer's route is read before the question comes again.</summary>
    [Fact]
    public void WhoReturnsWithinAnAnswerIsAskedAnew()
    {
        string[] lines = ["*StartComponentDisplay", "#DisplayModule (File dictionary)", "#OperationModule (Type MultiChoice|Title Whose hand is it?)",
            "*StartComponentChoice (Loop A)", "#Choice_hand", "A. Mine", "B. His", "A", "MC: A", "B", "Narrator: B", "*EndComponentChoice", "*EndComponentDisplay"];
        screen.Read(lines);
        screen.Run(3);
        screen.Tap(screen.Button("Option1")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "A"), string.Join('\n', screen.World.Faults));
        screen.Read(lines);
        screen.Run(3);
        Assert.True(StoryDisplayManager.Instance.CharManager.CharacterStorage.GetCharacterByAppearanceName("MC", initIfNotExists: false)!.Object.ActiveInHierarchy);
        screen.Tap();
        screen.Run(3);
        screen.Tap(screen.Button("Option2")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "B"), string.Join('\n', screen.World.Faults));
    }

    private void Save(string name) => screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "questions", $"panel {name}.png"));
}
