using Fablet.Engine;
using Quorvel.CoreUtil;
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
        using var screen = new ReadingScreen(story: "S003");
        screen.Read($"*Scene (Time 0) {place}", "*AddChat (Mira)", "Mira: Are you awake?", "*RemoveChat");
        screen.Run(2);
        hour ??= TimeUtil.UtcNow.ToLocalTime().ToString("H:mm");
        Assert.Contains(UIChiefDirector.Instance!.Object.GetAllInChildren<Label>(), label => label.Object.Name == "Hour" && label.Text == hour);
    }
}
