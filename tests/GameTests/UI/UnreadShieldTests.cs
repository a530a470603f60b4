using System.Globalization;
using System.Numerics;
using Fablet.Engine;
using Quorvel;

namespace Fablet.GameTests;

public sealed class UnreadShieldTests : IDisposable
{
    private readonly GameWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>Something begins to come after 4 seconds, and stands there after 5. Its button fills the screen.</summary>
    /// <param name="taps">When; "|" leads to the other side of the screen and back, "6.3v" is an arrow key.</param>
    /// <param name="nextFrame">Seconds of every other frame.</param>
    [Theory]
    [InlineData("1 2.5 5.5", "")] // nobody reads so fast
    [InlineData("1 2.5 5.7", "5.7")]
    [InlineData("0.2 1.2 2.2 3.2 4.2 5.2 6.2 7.2", "")]
    [InlineData("0.9 1.5 2.1 2.7 3.3 3.9 4.5 5.1 5.7 6.9", "6.9")]
    [InlineData("0.5 1.5 2.5 3.5 4.5 5.5 | 5.7", "5.7")]
    [InlineData("0.5 1.5 2.5 3.5 | 4.5 5.7", "5.7")] // too early, and once more
    [InlineData("0.2 1.6 3.1 4.6 5.4 6.1", "6.1")] // meant the next page first
    [InlineData("0.2 0.6 1.4 1.8 2.8 3.2 4.7 5.7", "5.7")] // ends the typing, then turns the page
    [InlineData("1.8 2.2 2.6 3 3.4 3.8 5 5.7", "5.7")] // slows down
    [InlineData("0.2 0.9 1.6 3.2 5 5.7", "5.7")] // read short lines
    [InlineData("1.5 2.2 2.9 3.6 5 5.7", "5.7")] // too early, but after a pause
    [InlineData("1.8 2.2 2.6 3 3.4 3.8 4.2 5 5.4 5.8", "5.8")] // hesitates, is too early, and insists
    [InlineData("0.6 1.4 2.2 3 3.8 | 4.6 | 5.4 6.2", "6.2")] // was elsewhere, and insists
    [InlineData("0 0.4 0.8 1.2 1.6 | 2.9 | 3.3 3.7 4.1 4.5 4.9 5.3 5.7 6.1 6.5", "")] // back from the answer before
    [InlineData("0.2 1.2 2.2 3.2 4.2 5.2 6.2 6.3v 6.5", "6.5")]
    [InlineData("0.2 1.2 2.2 3.2 4.2 5.2 6.2 7.2 8.2 9.2", "", 0.35f, 0.35f)] // each waits for the end of a long frame
    [InlineData("0.2 1.2 2.2 3.2 4.2 5.2 6.2 7.2 8.8", "8.8", 0.35f, 0.35f)]
    [InlineData("0.7 1.4 2.1 2.8 3.5 4.2 4.9 5.6 6.3 7 7.7 8.4 9.1 9.8", "", 0.02f, 0.47f)] // only some wait for one
    public void WhoeverTapsOnWithoutLookingIsNotHeard(string taps, string heard, float frame = 1 / 60f, float nextFrame = 1 / 60f)
    {
        UnreadShield? shield = null;
        var view = new SceneObject("canvas").Add<Canvas>().Object;
        var button = new SceneObject("button", view).Add<TapArea>().Object.Add<Button>();
        button.Box.Stretch();
        var (clicked, place, latest) = ("", new Vector2(0.2f, 0.5f), "");
        button.Clicked.AddListener(() => clicked += shield is null ? "" : latest);
        var waiting = new Queue<string>(taps.Split(' '));
        for (var passed = 0f; passed < 10; passed += frame)
        {
            if (passed >= 4)
                shield ??= UnreadShield.Raise(view);
            if (passed >= 5)
                shield!.CameAt ??= Time.Now;
            while (waiting.TryPeek(out var tap) && (!float.TryParse(tap.TrimEnd('v'), CultureInfo.InvariantCulture, out var moment) || moment <= passed))
            {
                waiting.Dequeue();
                if (tap == "|")
                    place.X = 1 - place.X;
                else if (tap.EndsWith('v'))
                    Input.Add(new InputEvent(InputKind.KeyDown, Key: Key.Down));
                else
                {
                    latest = tap;
                    foreach (var kind in (InputKind[])[InputKind.PointerDown, InputKind.PointerUp])
                        Input.Add(new InputEvent(kind, place * new Vector2(Screen.Width, Screen.Height)));
                }
            }
            world.Host.Step(frame);
            (frame, nextFrame) = (nextFrame, frame);
        }
        Assert.Equal(heard, clicked);
    }
}
