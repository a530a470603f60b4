/*
 * Shows more large pictures than the engine keeps and checks which still have their pixels. A
 * clock set by hand takes the platform's place, so long waits pass at once; Stay and ShowAll move
 * it on and then run frames, in which pictures are let go. One test leaves pages for a long time
 * and returns to them, the other changes the scene with hardly any time passing.
 */
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Drawing;

/// <summary>Views keep their pictures. Those that nobody has shown for a while cost no memory, and look the same when they come again.</summary>
public sealed class PictureMemoryTests : IDisposable
{
    /// <summary>
    /// Seven, one more than fits: the second test relies on the first six staying together.
    /// </summary>
    private static readonly SKColor[] Colors = [SKColors.Red, SKColors.Green, SKColors.Blue, SKColors.Teal, SKColors.Gold, SKColors.Pink, SKColors.Olive];

    private readonly HeadlessHost host = new(108, 192);
    /// <summary>
    /// Read before the constructor puts the clock in, so Dispose can give back the platform that
    /// was there.
    /// </summary>
    private readonly IPlatform previous = Platform.Current;
    private readonly Clock clock = new();

    public PictureMemoryTests() => Platform.Current = clock;

    public void Dispose()
    {
        host.Dispose();
        Platform.Current = previous;
    }

    [Fact]
    public void PagesThatAreLeftLoseTheirPixels()
    {
        host.ShowFrames();
        var canvas = new SceneObject("canvas").Add<Canvas>();
        var pages = new List<Image>();
        foreach (var color in Colors)
        {
            // One page shows at a time, so the earlier ones grow old while the newer are on the
            // screen.
            pages.ForEach(static page => page.Object.SetActive(false));
            pages.Add(new SceneObject("page", canvas.Object).Add<Image>());
            pages[^1].Sprite = Large(color);
            Stay();
        }
        // Seven pages are too many to keep; the one that shows stays, and so do the last ones.
        Assert.Equal((false, true, true), (IsThere(pages[0]), IsThere(pages[^2]), IsThere(pages[^1])));

        foreach (var (page, color) in pages.Zip(Colors))
        {
            pages.ForEach(static other => other.Object.SetActive(false));
            page.Object.SetActive(true);
            Stay();
            // By now the first pages had lost their pixels, so the right colour in the middle of
            // the screen means they were unpacked again.
            using var shown = host.ShownPicture();
            Assert.Equal(color, shown.GetPixel(54, 96));
        }
    }

    [Fact]
    public void WhatOnlyTheLastSceneHasShownMakesRoomAtOnce()
    {
        host.ShowFrames();
        var old = ShowAll(Colors[..6]);
        Assert.All(old, static page => Assert.True(IsThere(page)));

        Scenes.Register("next", static () => { });
        Scenes.Load("next");
        // The seventh picture is the one too many. The old scene's first must go although it was
        // on the screen a moment ago.
        var next = ShowAll(Colors[6..]);
        Assert.Equal((false, true), (IsThere(old[0]), IsThere(next[0])));
    }

    private List<Image> ShowAll(IEnumerable<SKColor> colors)
    {
        var canvas = new SceneObject("canvas").Add<Canvas>();
        var pages = colors.Select(color =>
        {
            var page = new SceneObject("page", canvas.Object).Add<Image>();
            page.Sprite = Large(color);
            return page;
        }).ToList();
        // Only 3 × 20 = 60 milliseconds pass, against 20 seconds in Stay, so age can't be why a
        // picture goes.
        for (var frame = 0; frame < 3; frame++)
        {
            clock.Passed += 20;
            host.Run(0.02f);
        }
        return pages;
    }

    private static bool IsThere(Image page) => page.Sprite!.Texture.IsReady;

    private void Stay()
    {
        // The clock jumps ahead first; the frames after it then see the other pages as long
        // unseen.
        clock.Passed += 20_000;
        host.Run(1.1f);
    }

    private static Sprite Large(SKColor color)
    {
        using var strip = new SKBitmap(2048, StoredPicture.StripHeight);
        strip.Erase(color);
        var bytes = strip.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        // Three equal strips make a picture 2048 pixels wide and three strips high. The size of
        // 800 is only how large it appears; the many pixels are what fills the memory.
        return new StoredPicture(strip.Width, 3 * strip.Height, new Vector2(800), new Vector2(0.5f), default, [bytes, bytes, bytes]).ToSprite(color.ToString());
    }

    private sealed class Clock : DesktopPlatform
    {
        public long Passed;

        public override long ElapsedMilliseconds => Passed;
    }
}
