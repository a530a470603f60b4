using System.Diagnostics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>The effects of the project's stories, over a page with somebody on it. The pictures lie next to the tests in "effects".</summary>
public sealed class EffectTests
{
    /// <summary>A frame without a graphics card, half of what a window of thirty pictures a second has.</summary>
    private static readonly TimeSpan LongestFrame = TimeSpan.FromMilliseconds(33);

    [Theory]
    [InlineData("ink", "*AddEffect Screen_Ink", "Anna: During.", "*RemoveEffect Screen_Ink")]
    [InlineData("shake", "*AddEffect Screen_Shake", "Anna: During.", "*RemoveEffect Screen_Shake")]
    [InlineData("sea", "*AddAnim (File sea_walls)", "Narrator: During.", "*RemoveAnim")]
    public void AnEffectComesPlaysAndLeavesNothing(string name, string add, string line, string remove)
    {
        using var screen = new ReadingScreen(720, 1280);
        screen.Read("*Scene (Time 0|Position Middle) name_archive", "Narrator: Before.", add, line, remove, "Narrator: After.");
        Rest("Before.");
        using var before = screen.World.Host.Picture();
        screen.Tap();
        foreach (var (moment, seconds) in ((string, float)[])[("1", 0.7f), ("2", 2), ("3", 6)])
        {
            screen.Run(seconds);
            Save(moment);
        }
        using var during = screen.World.Host.Picture();
        Assert.True(Differences(before, during) > 0.01, "Nothing shows.");
        AssertFast();
        screen.Tap();
        Rest("After.");
        screen.Run(1);
        Save("after");
        using var after = screen.World.Host.Picture();
        Assert.True(Differences(before, after) < 0.001, "Something stays.");
        Assert.Empty(screen.World.Faults);

        void Rest(string text)
        {
            Assert.True(screen.World.Host.RunUntil(() => screen.Text == text), screen.Text);
            screen.Run(2);
        }

        void Save(string moment) => screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "effects", $"{name} {moment}.png"));

        void AssertFast()
        {
            var times = new List<TimeSpan>();
            for (var i = 0; i < 30; i++)
            {
                var start = Stopwatch.GetTimestamp();
                screen.World.Host.Step();
                screen.World.Host.Picture().Dispose();
                times.Add(Stopwatch.GetElapsedTime(start));
            }
            // Other tests run beside this one: the best frames tell what the effect costs.
            times.Sort();
            Assert.True(times[3] < LongestFrame, $"A frame takes {times[3].TotalMilliseconds:0.0} ms.");
        }
    }

    /// <summary>The part of the upper half, above all boxes, that isn't the same.</summary>
    private static double Differences(SKBitmap one, SKBitmap other)
    {
        var (count, all) = (0, 0);
        for (var y = one.Height / 6; y < one.Height / 2; y += 4)
            for (var x = 0; x < one.Width; x += 4, all++)
            {
                var (a, b) = (one.GetPixel(x, y), other.GetPixel(x, y));
                if (Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue) > 12)
                    count++;
            }
        return (double)count / all;
    }
}
