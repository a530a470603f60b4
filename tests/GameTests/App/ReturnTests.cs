using Fablet.Engine;
using Quorvel.Scene;
using Quorvel.UI;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>
/// A reader who leaves for the lobby finds the picture that was left, its moving parts at rest. FABLET_RETURNS has more chapters than those
/// here, and returns at every page: "S001 S002.2" are all of the first story and one of the second, each in both languages. "returns" beside
/// the test program has a report, and whenever pictures differ, both of them.
/// </summary>
public sealed class ReturnTests : IDisposable
{
    /// <summary>The share of a picture that may differ: what breathes, blinks or types.</summary>
    private const float Tolerance = 0.001f;

    private static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "returns");
    private static readonly string? Wish = Environment.GetEnvironmentVariable("FABLET_RETURNS");
    private static readonly int PagesBetween = Wish is null ? 3 : 1;

    /// <summary>By the line and the choices before it: some ask again.</summary>
    private readonly HashSet<(int, int)> seen = [];

    private GameRun game = null!;

    /// <summary>The page on which the reader leaves or is back; null while they are away.</summary>
    private LineComponent? rested;

    public static TheoryData<string, string> Chapters => Wish is { } wish
        ? [.. Directory.GetFiles(Path.Combine(ProjectFolder.Root, "content/Stories/StoryScripts/Raw"), "*.fablet", SearchOption.AllDirectories)
            .Select(Path.GetFileNameWithoutExtension).Where(chapter => wish.Split(' ').Any(chapter!.StartsWith)).Order()
            .SelectMany(static chapter => new (string, string)[] { (chapter!, "en-GB"), (chapter!, "fr-FR") })]
        : [("S003.1", "en-GB"), ("S003.2", "fr-FR"), ("S002.1", "en-GB")];

    public void Dispose()
    {
        game.Dispose();
        (StoryScene.TestStoryCode, StoryScene.TestStoryChapter) = ("", 1);
    }

    [Theory]
    [MemberData(nameof(Chapters))]
    public void PicturesAreAsTheyWereLeft(string chapter, string language)
    {
        (StoryScene.TestStoryCode, StoryScene.TestStoryChapter) = (chapter[..4], chapter[5] - '0');
        game = new GameRun(language: language);
        game.Reader.Story = chapter[..4];
        // French readers go other ways.
        game.Reader.Letters = language == "fr-FR" ? "BCBCBCBCBCBCBCBCBCBCBCBCBCBCBC" : "";
        // Everything has come to rest by then.
        game.Reader.Patience = 1.5f;
        game.OnPage = OnPage;
        var (pages, faults) = (0, new List<string>());
        while (GoOn() is { } line)
        {
            using var left = TakePicture();
            StoryDirector.Instance.SwitchSceneFromStory(ESceneType.Lobby, withLoadingView: false);
            rested = null;
            var found = GoOn();
            if (found?.TextLineCount != line.TextLineCount)
            {
                // Who leaves in the first words of a call finds it ringing again, and a game goes on from its last step.
                if (found is not (LineGroupPhoneCall or LineGroupVideoCall or LineGroupPlayMiniGame))
                    faults.Add($"line {line.TextLineCount} leads to line {found?.TextLineCount}");
                continue;
            }
            pages++;
            using var now = TakePicture();
            var difference = Difference(left, now);
            if (difference < Tolerance)
                continue;
            faults.Add($"line {line.TextLineCount} ({line.Type}, {difference:P2})");
            Save(left, $"{chapter} {language} {line.TextLineCount} left.png");
            Save(now, $"{chapter} {language} {line.TextLineCount} found.png");
        }
        Directory.CreateDirectory(Folder);
        File.AppendAllText(Path.Combine(Folder, "report.txt"), $"{chapter} {language}: {pages} pages, {faults.Count} differ. {string.Join(", ", faults)}\n");
        Assert.Empty(faults);
    }

    /// <summary>Reads to the next page that rests on the screen; null at the end of the chapter.</summary>
    private LineComponent? GoOn()
    {
        game.Reader.Enabled = true;
        game.ReadUntil(() => !game.Reader.Enabled || (StoryDirector.Instance.IsEnding() && game.Pages is [.., "end"]));
        return game.Reader.Enabled ? null : rested;
    }

    private void OnPage(ReaderPage page)
    {
        var line = StoryDirector.Instance.ScriptInterpreter.CurLineComp;
        if (page is ReaderPage.End || line is null || WindowManager.Instance?.OpeningWindow is not null)
            return;
        // Long texts and things to choose from begin at their beginning when the reader is back.
        var isNew = seen.Add((line.TextLineCount, game.Reader.Choices));
        if (rested is not null && (!isNew || seen.Count % PagesBetween != 0))
            return;
        rested = line;
        game.Reader.Enabled = false;
    }

    private SKBitmap TakePicture()
    {
        // The popup goes by itself, and tells nothing twice.
        for (var i = 0; i < 200 && Scenes.FindFirst<UIAttributePopup>() is not null; i++)
            game.World.Host.Step(0.05f);
        // The time of tests passes too slowly for shadows.
        Screen.QualityLevel = 2;
        game.World.RestStage();
        return game.World.Host.Picture();
    }

    /// <summary>The share of pixels that clearly differ, beside the menus above and below: these greet who comes back.</summary>
    private static float Difference(SKBitmap a, SKBitmap b)
    {
        var (one, other, count) = (a.Bytes, b.Bytes, 0);
        for (var i = one.Length / 10; i < one.Length; i += 4)
        {
            var isMenu = i >= one.Length / 100 * 93 && i / 4 % a.Width <= a.Width / 3;
            var difference = Math.Abs(one[i] - other[i]) + Math.Abs(one[i + 1] - other[i + 1]) + Math.Abs(one[i + 2] - other[i + 2]);
            if (!isMenu && difference > 60)
                count++;
        }
        return count / (one.Length / 4f);
    }

    private static void Save(SKBitmap picture, string name)
    {
        using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
        Directory.CreateDirectory(Folder);
        File.WriteAllBytes(Path.Combine(Folder, name), data.ToArray());
    }
}
