using Fablet.Engine;
using Quorvel.Analytics;
using Quorvel.Config;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>A player answers the lobby's questions, with a break, and takes the prize.</summary>
public sealed class QuestionnaireTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    public void Dispose() => screen.Dispose();

    private static UIPopCommonQuestionnaire View => Scenes.FindFirst<UIPopCommonQuestionnaire>()!;

    private static string Progress => View.Object.FindDeep("Progress")!.Get<Label>()!.Text;

    private void Open()
    {
        var view = WindowManager.Instance!.LoadPanel<UIPopCommonQuestionnaire>(nameof(UIPopCommonQuestionnaire))!;
        view.Page = QuestionnairePage.LobbyPrize;
        view.Open();
        screen.Run(1);
    }

    private void Tap(string button)
    {
        screen.Tap<UIPopCommonQuestionnaire>(button);
        screen.Run(0.4f);
    }

    private void Pick(string part, int option)
    {
        screen.Tap(View.Object.FindDeep(part)!.FindDeep(option.ToString())!);
        screen.Run(0.2f);
    }

    [Fact]
    public void AnswersOutliveABreakAndAreWorthAPrize()
    {
        new SceneObject("services").Add<SensorsInit>();
        Open();
        screen.Save("questionnaire");
        Tap("Next");
        Assert.Equal("(1/6)", Progress);
        Pick("One", 1);
        Pick("One", 2);
        screen.Save("questionnaire_one");
        Tap("Next");
        // Nobody is told any longer to pick an answer.
        Assert.False(UITipCache.Instance.IsShowingTips);
        Pick("One", 4);
        Tap("Next");
        Pick("Many", 2);
        Pick("Many", 5);
        screen.Save("questionnaire_many");
        Tap("Close");
        screen.Run(1);
        Assert.Null(Scenes.FindFirst<UIPopCommonQuestionnaire>());

        Open();
        Assert.Equal("(3/6)", Progress);
        Pick("Many", 2);
        Pick("Many", 5);
        Tap("Next");
        // What was answered still stands.
        Tap("Last");
        Tap("Next");
        Assert.Equal("(4/6)", Progress);
        Pick("One", 1);
        Tap("Next");
        Pick("Many", 1);
        Tap("Next");
        screen.Save("questionnaire_words");
        var words = View.Object.FindDeep("Field")!.Get<TextInput>()!;
        // Words can be written at once, also by who has just sent none.
        foreach (var (typed, sent) in ((string, string)[])[("a", ""), ("b", "\n")])
        {
            words.Text = "";
            screen.World.Host.Type(typed);
            screen.Run(0.1f);
            Assert.Equal(typed, words.Text);
            words.Text = sent;
            Tap("Submit");
        }
        foreach (var typed in (string[])["x", "", "More foxes"])
        {
            words.Text = typed;
            screen.Run(0.1f);
            Assert.Equal(DataEntityManager.Instance.TranslateText("LobbyPrize_ID6_Option1"), View.Object.FindDeep("Words")!.FindDeep("Tip")!.Get<Label>()!.Text);
        }
        screen.Tap<UIPopCommonQuestionnaire>("Submit");
        screen.Run(0.25f);
        // The prize is seen before it is taken, also by who taps twice.
        screen.TapAtOnce(View.Object.FindDeep("Collect")!);
        screen.Run(0.5f);
        screen.Save("questionnaire_prize");

        var report = AnalyticsTests.Journal().Last(static line => (string?)line["name"] == "SuggestSubmit")["values"]!;
        Assert.Equal((20_010_000, 20_010_010, 20_000_000), ((int)report["int1"]!, (int)report["int3"]!, (int)report["int6"]!));
        var before = PlayerDataManager.Instance.Diamond;
        Tap("Collect");
        screen.World.WaitUntil(() => PlayerDataManager.Instance.Diamond == before + 15);
        Assert.Equal(QuestionnaireBonusesState.Awarded, PlayerDataManager.Instance.GetQuestionnaireBonuses("LobbyPrizeQuestionnaire_1"));
        Assert.Empty(screen.World.Faults);
    }

    [Fact]
    public void WhoTapsEverythingTwiceMissesNoQuestion()
    {
        Open();
        foreach (var (button, progress) in ((string, string)[])[("1", "(1/6)"), ("Next", "(2/6)"), ("2", "(2/6)"), ("Next", "(3/6)"), ("Last", "(2/6)")])
        {
            screen.Tap<UIPopCommonQuestionnaire>(button);
            screen.Run(0.25f);
            screen.TapAtOnce(View.Object.FindDeep(button)!);
            screen.Run(1);
            Assert.Equal(progress, Progress);
        }
        Assert.True(View.Object.FindDeep("2")!.Get<Toggle>()!.IsOn);
        // Nobody was told to pick an answer first.
        Assert.Null(Scenes.FindFirst<UIPopCommonTip>());
    }

    /// <summary>An answer can lead to another question than before.</summary>
    [Fact]
    public void AQuestionThatIsNewAtItsPlaceHasNoAnswerYet()
    {
        DataEntityManager.Instance.GetLobbyPrizeQuestionnaireList()[2].QuestionJump[0] = 5;
        Open();
        Pick("One", 1);
        Tap("Next");
        Pick("One", 1);
        Tap("Next");
        Pick("Many", 2);
        Tap("Next");
        Tap("Last");
        Tap("Last");
        Pick("One", 2);
        foreach (var way in (string[])["Next", "Last", "Next"])
            Tap(way);
        Assert.DoesNotContain(View.Object.FindDeep("Many")!.GetAllInChildren<Toggle>(), static option => option.IsOn);
    }
}
