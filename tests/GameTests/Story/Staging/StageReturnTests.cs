using Fablet.Engine;
using Quorvel;
using Quorvel.Scene;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>Who closes a chapter and opens it again sees what was there, whatever has happened on stage until then.</summary>
public sealed class StageReturnTests
{
    private const int Lines = 200, LinesBetween = 20;

    private static readonly string[] Places = ["keeper_kitchen", "harbour_dusk", "name_archive", "lantern_room"];

    /// <summary>Each leaves the stage as the next line needs it.</summary>
    private static readonly Func<Random, string>[] Statements =
    [
        random => $"*Scene (Position {Of(random, "Left", "Middle", "Right")}|Time {Of(random, "0", "0.4")}) {Of(random, Places)}",
        random => $"*ModelZoom {Of(random, "Full", "Half", "Close")}\n{Say(random)}",
        random => $"*CameraMove {Of(random, "Left", "Middle", "Right")}",
        random => $"*CameraZoom {Of(random, "1", "1.3")} 0.5{Of(random, "", " (0.5, 0.5)", " (0.3, 0.6)")}",
        _ => "*AddEffect Screen_Ink",
        _ => "*RemoveEffect Screen_Ink",
        _ => "*AddEffect Screen_Shake 0.5",
        random => $"*ChangeAppearance Anna (Outfit {Of(random, "home", "raincoat")})",
        random => $"*ChangeBody Anna {Of(random, "Anna", "Theo")}",
        random => $"*ChangeDefaultEmotion Theo ({Of(random, "sad", "smile")})",
        random => $"*AddAnim (File sea_walls)\n{Say(random)}\n*RemoveAnim",
        random => $"*ModelZoom {Of(random, "Full", "Close")}\n*AddTV (Scene {Of(random, Places)}|Char Anna Left)\nAnna: News.\n*RemoveTV",
        random => $"*AddComputerSearch {Of(random, "Anna", "Theo")}\n{Say(random)}\n*RemoveComputerSearch",
        _ => "*AddVideoCall In\n#VideoCallTop harbour_dusk Anna Right\nAnna: News.\n*RemoveVideoCall",
        _ => "*AddLetter\nContent:\nNews.\n*RemoveLetter",
        _ => "*AutoPlay On\nNarrator: News.\n*AutoPlay Off",
        _ => "*ClearDialogue",
    ];

    [Theory]
    [InlineData(2)]
    [InlineData(6)]
    [InlineData(11)]
    public void TheStageStandsAsItWasLeft(int seed)
    {
        using var screen = new ReadingScreen(270, 480);
        var random = new Random(seed);
        var lines = new List<string> { "*Scene (Time 0|Position Middle) keeper_kitchen" };
        for (var page = 1; lines.Count < Lines; page++)
        {
            for (var i = random.Next(4); i > 0; i--)
                lines.Add(Of(random, Statements)(random));
            lines.Add($"{Say(random)} {page}");
        }
        lines.Add("Narrator: The end.");
        var script = $"*Start\n{string.Join('\n', lines)}\n*Finish\n";
        screen.Director.RunChapter(script);
        for (var page = 1; page < lines.Count(static line => char.IsDigit(line[^1]) && !line.StartsWith('*')); page++)
        {
            GoTo($"Page {page}");
            if (page % (LinesBetween / 2) != 0)
                continue;
            var (before, picture) = Look("left");
            StoryDisplayManager.Instance.UIManager.CloseAllUI();
            StoryDisplayManager.Instance.HideAllEffect();
            // A story scene begins with nothing of the one before.
            StoryDisplayManager.Instance.UIManager.ScreenBtn!.Object.Destroy();
            StoryDisplayManager.Instance.BGManager.GetSceneBack()!.Parent!.Destroy();
            screen.Director.RunChapter(script);
            GoTo($"Page {page}");
            var (after, same) = Look("back");
            Assert.Equal(before, after);
            var difference = Differences(picture, same);
            picture.Dispose();
            same.Dispose();
            Assert.True(difference < 0.01, $"Page {page}: {difference:P0} of the picture are not the same.");

            (string, SKBitmap) Look(string moment)
            {
                Run(3);
                var effects = StoryDisplayManager.Instance.EffectManager.PlacedEffects.Order();
                screen.World.RestStage();
                var shown = screen.World.Host.Picture();
                screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "return", $"{seed} {page} {moment}.png"));
                return ($"{StoryDisplayManager.Instance.CurSceneName} {string.Join(' ', effects)} {Place(StoryScene.SceneCamera!)} {Place(StoryScene.CharacterCamera!)}", shown);
            }
        }

        void GoTo(string page)
        {
            var line = Array.FindIndex(script.Split('\n'), text => text.EndsWith(": " + page)) + 1;
            for (var steps = 0; screen.Director.ScriptInterpreter.CurLineComp?.TextLineCount != line; steps++)
            {
                Assert.True(steps < 4000, $"{page} doesn't come after \"{screen.Text}\" in line {screen.Line + 1}. {string.Join('\n', screen.World.Faults)}");
                screen.World.Host.Step(0.05f);
                if (steps % 6 != 5)
                    continue;
                if (screen.Button("Answer") is { } answer)
                    screen.Tap(answer);
                else
                    screen.Tap();
            }
        }

        void Run(float seconds)
        {
            for (; seconds > 0; seconds -= 0.05f)
                screen.World.Host.Step(0.05f);
        }
    }

    /// <summary>Neither the one who searched stays behind, nor the background aside.</summary>
    [Fact]
    public void ASearchLeavesTheStageAsItWas()
    {
        using var screen = new ReadingScreen(270, 480);
        screen.Read("*Scene (Time 0|Position Middle) keeper_kitchen", "*ChangeBody Anna Theo", "Theo: Before.", "*AddComputerSearch Anna", "Theo: Meanwhile.", "*RemoveComputerSearch", "Narrator: After.");
        for (var i = 0; i < 20 && screen.Text != "After."; i++)
        {
            screen.Tap();
            screen.Run(1);
        }
        Assert.Equal(("After.", 0), (screen.Text, StoryScene.SceneCamera!.Object.Position.X));
        Assert.DoesNotContain(StoryDisplayManager.Instance.CharManager.CharacterStorage.GetAllCharacters(), static character => character.Object.ActiveSelf);
    }

    /// <summary>What follows a chat within a chat is read in the room, also by who returns there.</summary>
    [Fact]
    public void TheOuterOfTwoScreensGoesWithTheInnerOne()
    {
        using var screen = new ReadingScreen(270, 480);
        string[] lines = ["*AddChat girls (Anna)", "Anna: Hello.", "*AddChat boys (Theo)", "Theo: Hello.", "*RemoveChat", "Anna: After.", "*RemoveChat"];
        screen.Read(lines);
        for (var i = 0; i < 20 && screen.Text != "After."; i++)
        {
            screen.Tap();
            screen.Run(1);
        }
        screen.Read(lines);
        screen.Run(3);
        Assert.Equal("After.", screen.Text);
    }

    /// <summary>The road that was drawn, and the kitchen beside it.</summary>
    [Fact]
    public void EverythingThatHappenedInAPlaceIsStillThere()
    {
        using var screen = new ReadingScreen(270, 480, "S004");
        string[] lines = ["*Scene (Time 0) map_room", "*ChangeSceneAnim (Scene map_room|Anim drawn)", "*ChangeSceneAnim (Anim kitchen)", "Narrator: Here."];
        for (var visit = 0; visit < 3; visit++)
        {
            screen.Read(lines);
            screen.Run(1.5f);
            Assert.Equal("Here.", screen.Text);
            var place = StoryDisplayManager.Instance.BGManager.GetSceneBack()!.Parent!.Get<Animator>()!;
            Assert.Equal(("drawn", "kitchen"), (place.GetState(0), place.GetState(1)));
        }
    }

    private static string Say(Random random) => $"{Of(random, "Anna{Position Left}", "Anna", "Theo", "Narrator", "Theo{Position Left}(smile)", "Anna{Position Left}(sad)")}: Page";

    private static T Of<T>(Random random, params T[] all) => all[random.Next(all.Length)];

    private static string Place(Camera camera) => FormattableString.Invariant($"{camera.Size:0.0} {(int)MathF.Round(camera.Object.Position.X * 10)} {(int)MathF.Round(camera.Object.Position.Y * 10)}");

    private static double Differences(SKBitmap one, SKBitmap other)
    {
        var (count, all) = (0, 0);
        for (var y = 60; y < one.Height; y += 3)
            for (var x = 0; x < one.Width; x += 3, all++)
            {
                var (a, b) = (one.GetPixel(x, y), other.GetPixel(x, y));
                if (Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue) > 40)
                    count++;
            }
        return (double)count / all;
    }
}
