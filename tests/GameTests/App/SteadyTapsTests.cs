using System.Numerics;
using Fablet.Engine;
using Quorvel.MiniGame;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>
/// A reader who turns pages and taps on without looking answers nothing and buys nothing; after a pause one tap is heard. FABLET_TAPS has more
/// chapters than the one here, all rhythms, and the Enter key: "S001 S002.2" are all of the first story and one of the second. "taps" beside
/// the test program has a report, and pictures of what went wrong.
/// </summary>
public sealed class SteadyTapsTests : IDisposable
{
    /// <summary>Seconds from one tap to the next, after which the reader has looked.</summary>
    private const float Pause = 1.2f;

    /// <summary>When the taps lead nowhere for so long, something else is asked for.</summary>
    private const float Patience = 4;

    private static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "taps");
    private static readonly string? Wish = Environment.GetEnvironmentVariable("FABLET_TAPS");

    private readonly List<string> faults = [];
    private GameRun? game;
    private Vector2 answer;
    private int questions, taps;

    public static TheoryData<string, float, string> Chapters => Wish is { } wish
        ? [.. Directory.GetFiles(Path.Combine(ProjectFolder.Root, "content/Stories/StoryScripts/Raw"), "*.fablet", SearchOption.AllDirectories)
            .Select(Path.GetFileNameWithoutExtension).Where(chapter => wish.Split(' ').Any(chapter!.StartsWith)).Order()
            .SelectMany(static chapter => new (string, float, string)[] { (chapter!, 0.4f, "C"), (chapter!, 0.6f, "B"), (chapter!, 0.8f, "A"), (chapter!, 1, "C") })]
        : [("S007.1", 0.6f, "C")];

    private static LineComponent? Line => StoryDirector.Instance.ScriptInterpreter.CurLineComp;

    private static bool IsAsked => Line is LineGroupChoiceOptions or LineGroupAppearanceOptions or LineGroupQuestion or LineNameInput or LineNameInputSetting
        or LineOpenIdeaBoard or LineOpenInventory;

    private static (int Diamonds, int Tickets) Purse => (PlayerDataManager.Instance.Diamond, PlayerDataManager.Instance.Ticket);

    private static string Page =>
        $"{Line?.Type} in line {Line?.TextLineCount} {UIStoryScene.UIDialogue?.GetInChildren<UIDialogText>()?.TmpText.Text} {WindowManager.Instance?.OpeningWindow?.Name}";

    /// <summary>All that a tap can change.</summary>
    private static string Sight => $"{Page} {Scenes.FindFirst<SearchGameTrigger>()?.GetActiveCount()} {Scenes.FindFirst<UITutorialMask>()?.Next} "
        + string.Join(' ', UIChiefDirector.Instance!.Object.GetAllInChildren<Button>().Where(static button => button.Interactable).Select(static button => button.Name));

    public void Dispose()
    {
        game?.Dispose();
        (StoryScene.TestStoryCode, StoryScene.TestStoryChapter) = ("", 1);
    }

    /// <param name="letter">The option to take, where there is one.</param>
    [Theory]
    [MemberData(nameof(Chapters))]
    public void WhoeverTapsOnAnswersNothing(string chapter, float rhythm, string letter)
    {
        var answers = Read(chapter, rhythm, letter, []);
        Read(chapter, rhythm, letter, answers);
        if (Wish is not null)
            Read(chapter, rhythm, letter, [], isByKey: true);
        Directory.CreateDirectory(Folder);
        File.AppendAllText(Path.Combine(Folder, "report.txt"), $"{chapter} {rhythm}: {questions} questions, {taps} taps, {faults.Count} faults. {string.Join(", ", faults)}\n");
        Assert.Empty(faults);
    }

    /// <param name="places">The worst ones: where the next answer will stand, pages are turned before. Without one, in the middle.</param>
    /// <returns>Where the answers stood.</returns>
    private List<Vector2> Read(string chapter, float rhythm, string letter, List<Vector2> places, bool isByKey = false)
    {
        game?.Dispose();
        (StoryScene.TestStoryCode, StoryScene.TestStoryChapter) = (chapter[..4], chapter[5] - '0');
        game = new GameRun(change: static settings => settings["Players"]!["Diamonds"] = 500);
        (game.Reader.Enabled, game.Reader.Patience, game.Reader.Letters) = (false, 0, new string(letter[0], 50));
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading && Line is not null);
        var answers = new List<Vector2>();
        var (place, shown) = (new Vector2(Screen.Width, Screen.Height) / 2, "");
        var (unchanged, inRow, before) = (0f, 0, 0);
        // A few questions come after the end: its own buttons, an advert, similar stories.
        for (var (limit, ends) = (taps + 2000, 0); ends < 4 && Line is not null && taps < limit; taps++)
        {
            var (line, wasAsked, purse) = (Line, IsAsked, Purse);
            if (!wasAsked && answers.Count < places.Count)
                place = places[answers.Count];
            // Whoever has just looked up begins a new row, and two taps are none yet.
            before = wasAsked ? before : ++inRow;
            TapOn();
            if (before > 2 && (Purse.Diamonds < purse.Diamonds || Purse.Tickets < purse.Tickets || (wasAsked && Line != line)))
                Note($"{line.Type} in line {line.TextLineCount} was answered at {place}");
            (shown, unchanged) = Page == shown ? (shown, unchanged + rhythm) : (Page, 0);
            if (unchanged < Patience)
                continue;

            Run(Pause - rhythm);
            // Where a tap opens or closes something, a second one leads on.
            while (TapOnce(rhythm, TapOn) && Line == line && !StoryDirector.Instance.IsEnding())
                Run(Pause);
            if (StoryDirector.Instance.IsEnding())
                ends++;
            unchanged = 0;
            if (wasAsked || ends > 0)
                answers.Add(answer);
            else
                inRow = before = 0;
        }
        if (Line is not null && !StoryDirector.Instance.IsEnding())
            Note($"{Page} leads nowhere");
        return answers;

        void TapOn()
        {
            if (isByKey)
                game.World.Host.Press(Key.Enter);
            else
                game.World.Host.Tap(place);
            Run(rhythm - 2 / 60f);
        }
    }

    /// <param name="tapOn">After an answer or a page the reader goes on as before.</param>
    /// <returns>False where nothing can be tapped now, or nobody hears it.</returns>
    private bool TapOnce(float rhythm, Action tapOn)
    {
        var (line, sight, page) = (Line, Sight, default(ReaderPage?));
        game!.OnPage = shown => page = shown;
        game.Reader.Enabled = true;
        for (var i = 0; i < 3 && page is null; i++)
            game.World.Host.Step();
        // The finger leaves.
        game.World.Host.Step();
        game.Reader.Enabled = false;
        if (page is null)
            return false;
        questions++;
        answer = Input.PointerPosition;
        var heardBy = Time.Now + 5;
        Run(rhythm - 2 / 60f);
        while (Time.Now < heardBy)
        {
            if (page is ReaderPage.Choice or ReaderPage.Text)
                tapOn();
            else
                Run(0.3f);
            if (page == ReaderPage.Choice ? Line != line : Sight != sight)
                return true;
        }
        Note($"{line?.Type} in line {line?.TextLineCount} didn’t hear {game.Pages[^1]}");
        return false;
    }

    private void Note(string fault)
    {
        faults.Add(fault);
        game!.World.Host.SavePicture(Path.Combine(Folder, $"{StoryScene.TestStoryCode}.{StoryScene.TestStoryChapter} {faults.Count}.png"));
    }

    private void Run(float seconds)
    {
        var steps = (int)MathF.Ceiling(seconds / 0.05f);
        for (var i = 0; i < steps; i++)
            game!.World.Host.Step(seconds / steps);
    }
}
