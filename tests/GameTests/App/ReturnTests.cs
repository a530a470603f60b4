using Fablet.Engine;
using Quorvel.Scene;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>
/// A reader who leaves for the lobby at any line finds the picture that was left, in a story with every telephone, letter and screen that
/// there is. Pictures that differ lie next to the tests in "returns".
/// </summary>
public sealed class ReturnTests
{
    private readonly GameRun game = new();
    private LineComponent? rested;

    /// <summary>Who leaves in the first words of a call finds it ringing again: from there on the reader stays until it is past them.</summary>
    private int stayUntilAfter;

    [Fact]
    public void PicturesOfTheFirstChapterAreAsTheyWereLeft() => ReadAndReturn(chapter: 1);

    [Fact]
    public void PicturesOfTheSecondChapterAreAsTheyWereLeft() => ReadAndReturn(chapter: 2);

    private void ReadAndReturn(int chapter)
    {
        using var _ = game;
        game.Reader.Story = "S003";
        if (chapter > 1)
        {
            game.ReadToTheEnd();
            game.ReadUntil(() => StoryDirector.Instance.ChapterIndex == chapter && !StoryDirector.Instance.IsEnding());
        }
        // Everything has come to rest by then.
        game.Reader.Patience = 1.5f;
        game.OnPage = OnPage;
        var faults = new List<string>();
        while (GoOn() is { } line)
        {
            using var left = TakePicture();
            StoryDirector.Instance.SwitchSceneFromStory(ESceneType.Lobby, withLoadingView: false);
            rested = null;
            var found = GoOn();
            if (found is LineGroupPhoneCall or LineGroupVideoCall && found.TextLineCount < line.TextLineCount)
            {
                stayUntilAfter = line.TextLineCount;
                continue;
            }
            using var now = TakePicture();
            if (Difference(left, now) < 0.004f)
                continue;
            faults.Add($"line {line.TextLineCount}");
            Save(left, $"{chapter} {line.TextLineCount} left.png");
            Save(now, $"{chapter} {line.TextLineCount} found.png");
        }
        Assert.Empty(faults);
    }

    /// <summary>Reads to the next line that rests on the screen; null at the end of the chapter.</summary>
    private LineComponent? GoOn()
    {
        game.Reader.Enabled = true;
        game.ReadUntil(() => !game.Reader.Enabled || (StoryDirector.Instance.IsEnding() && game.Pages is [.., "end"]));
        return game.Reader.Enabled ? null : rested;
    }

    private void OnPage(ReaderPage page)
    {
        var line = StoryDirector.Instance.ScriptInterpreter.CurLineComp;
        if (page is ReaderPage.End or ReaderPage.Popup || line is null || line == rested || line.TextLineCount == stayUntilAfter)
            return;
        (rested, stayUntilAfter) = (line, 0);
        game.Reader.Enabled = false;
    }

    private SKBitmap TakePicture()
    {
        // The time of tests passes too slowly for shadows.
        Screen.QualityLevel = 2;
        game.World.StopPlace();
        return game.World.Host.Picture();
    }

    /// <summary>The share of pixels that clearly differ, below the menus: these greet who comes back.</summary>
    private static float Difference(SKBitmap a, SKBitmap b)
    {
        var (one, other, count) = (a.Bytes, b.Bytes, 0);
        for (var i = one.Length / 10; i < one.Length; i += 4)
            if (Math.Abs(one[i] - other[i]) + Math.Abs(one[i + 1] - other[i + 1]) + Math.Abs(one[i + 2] - other[i + 2]) > 60)
                count++;
        return count / (one.Length / 4f);
    }

    private static void Save(SKBitmap picture, string name)
    {
        var folder = Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "returns")).FullName;
        using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(folder, name), data.ToArray());
    }
}
