using Fablet.Engine;
using Quorvel.UI;

namespace Fablet.GameTests;

public sealed class PhoneClockTests
{
    /// <summary>The story says twelve minutes past five, or nothing.</summary>
    [Theory]
    [InlineData("garage_night", "5:12")]
    [InlineData("tide_pier", null)]
    public void ATelephoneShowsTheHourOfItsPlace(string place, string? hour)
    {
        hour ??= new DateTime(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc).ToLocalTime().ToString("H:mm");
        using var screen = new ReadingScreen(story: "S003");
        screen.Read($"*Scene (Time 0) {place}", "*AddChat (Mira)", "Mira: Are you awake?", "*RemoveChat");
        screen.Run(2);
        Assert.Contains(UIChiefDirector.Instance!.Object.GetAllInChildren<Label>(), label => label.Object.Name == "Hour" && label.Text == hour);
    }
}
