using Fablet.Engine;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>
/// A window that changes its shape while a story is read shows the same as one that had this shape from the beginning. Pictures of both, side
/// by side, lie next to the tests in "shapes".
/// </summary>
public sealed class WindowShapeTests
{
    private const string Sentence = "Every harbour has one night it would rather forget, and ours comes back each year. ";

    private static readonly string[] Ask = ["*StartChoice", "Mira: What do you do with a bottle that knocks?", "#Choice_knock", "A. Let it in", "B. Wait until it has knocked three times, as one does in this harbour on a night like this", "A", "B", "*EndChoice"];

    private static readonly (int Width, int Height)[] Shapes = [(720, 1280), (596, 960), (412, 960), (720, 1280)];

    /// <summary>With the seconds until each tap, and until all is at rest.</summary>
    public static TheoryData<string, string[], float[]> States => new()
    {
        { "speaker", ["Mira: " + Sentence], [7] },
        { "chat", ["*AddChat (Mira)", .. Enumerable.Repeat("Mira: " + Sentence, 5), "*RemoveChat"], [2, 1, 1, 1, 3] },
        { "question in a chat", ["*AddChat (Mira)", .. Enumerable.Repeat("Mira: " + Sentence, 3), .. Ask, "*RemoveChat"], [2, 1, 1, 5] },
        { "feed", ["*AddSocialPlatform brack", "*AddTweet Mira (Tag Post_a): " + Sentence, "*AddComment MC: " + Sentence, "*RemoveSocialPlatform"], [2, 3] },
        { "video call", ["*AddVideoCall In", "#VideoCallTop tide_pier Mira Right", "Mira: " + Sentence, "*RemoveVideoCall"], [2, 8] },
        { "ringing video call", ["*AddVideoCall In", "#VideoCallTop tide_pier Mira Right", "Mira: " + Sentence, "*RemoveVideoCall"], [2] },
        { "old set", ["*AddTV (Scene low_tide|Device OldTV|Item Live|Char Mira Left|Char Jonas Right)", "Jonas: " + Sentence, "*RemoveTV"], [8] },
        { "close-up on the set", ["*AddTV (Scene low_tide|Char Mira Left)", "*ModelZoom Half", "Mira: " + Sentence, "*RemoveTV"], [8] },
    };

    [Theory]
    [MemberData(nameof(States))]
    public void TheStoryFollows(string name, string[] lines, float[] pages)
    {
        var fresh = Shapes.Take(3).Select(shape => Show(shape)[0]).ToList();
        var followed = Show(Shapes[0], Shapes[1..]);
        var faults = new List<string>();
        for (var i = 1; i < Shapes.Length; i++)
        {
            var (one, other) = (fresh[i % 3], followed[i]);
            Save(one, other, $"{name} {i}.png");
            if (Difference(one, other) is var difference && difference > 0.01f)
                faults.Add($"{Shapes[i]}: {difference:P1}");
        }
        Assert.Empty(faults);

        List<SKBitmap> Show((int Width, int Height) shape, params (int Width, int Height)[] later)
        {
            using var screen = new ReadingScreen(shape.Width, shape.Height, "S003");
            screen.Read(["*Scene (Time 0) garage_room", .. lines]);
            for (var page = 0; page < pages.Length; page++)
            {
                if (page > 0 && screen.Button("Answer") is { } answer)
                    screen.Tap(answer);
                else if (page > 0)
                    screen.Tap();
                screen.Run(pages[page]);
            }
            var pictures = new List<SKBitmap> { screen.World.Host.Picture() };
            foreach (var (width, height) in later)
            {
                Screen.Resize(width, height);
                screen.Run(1);
                pictures.Add(screen.World.Host.Picture());
            }
            Assert.Empty(screen.World.Faults);
            return pictures;
        }
    }

    private static float Difference(SKBitmap a, SKBitmap b)
    {
        var (one, other, count) = (a.Bytes, b.Bytes, 0);
        for (var i = 0; i < one.Length; i += 4)
            if (Math.Abs(one[i] - other[i]) + Math.Abs(one[i + 1] - other[i + 1]) + Math.Abs(one[i + 2] - other[i + 2]) > 60)
                count++;
        return count / (one.Length / 4f);
    }

    private static void Save(SKBitmap one, SKBitmap other, string name)
    {
        var folder = Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "shapes")).FullName;
        using var both = new SKBitmap(one.Width * 2 + 20, one.Height);
        using (var canvas = new SKCanvas(both))
        {
            canvas.DrawBitmap(one, 0, 0, SKSamplingOptions.Default);
            canvas.DrawBitmap(other, one.Width + 20, 0, SKSamplingOptions.Default);
        }
        using var data = both.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(folder, name), data.ToArray());
    }
}
