using Fablet.Engine;
using Quorvel.UI;

namespace Fablet.GameTests;

public sealed class PhoneClockTests
{
    /// <summary>The story says four minutes to six, or nothing.</summary>
    [Theory]
    [InlineData("garage_night", "5:56")]
    [InlineData("tide_pier", null)]
    public void ATelephoneShowsTheHourOfItsPlace(string place, string? hour)
    {
        hour ??= new DateTime(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc).ToLocalTime().ToString("H:mm");
        using var screen = new ReadingScreen(story: "S003");
        screen.Read($"*Scene (Time 0) {place}", "*AddChat (Mira)", "Mira: Are you awake?", "*RemoveChat");
        screen.Run(2);
        Assert.Equal(hour, Hour);
    }

    /// <summary>Also for a reader who has left meanwhile.</summary>
    [Fact]
    public void InAVideoCallTheHourChangesWithThePlace()
    {
        using var screen = new ReadingScreen(story: "S003");
        string[] lines = ["*Scene (Time 0) garage_night", "*AddVideoCall In (Type Enter)", "#VideoCallTop tide_pier Mira", "Mira: Look.", "*Scene (Time 0) garage_dawn", "Mira: Morning.", "*RemoveVideoCall"];
        screen.Read(lines);
        screen.Run(4);
        Assert.Equal("5:56", Hour);
        screen.Tap();
        for (var visit = 0; visit < 2; visit++)
        {
            screen.Run(4);
            Assert.Equal(("Morning.", "6:02"), (screen.Text, Hour));
            screen.Read(lines);
        }
    }

    private static string? Hour => UIChiefDirector.Instance!.Object.GetAllInChildren<Label>().Find(static label => label.Object.Name == "Hour")?.Text;
}
