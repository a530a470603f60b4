using System.Globalization;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Questionnaire;

/// <summary>Names, prizes and the report of the questionnaires. There is one for each story, after its first chapter, and one in the lobby.</summary>
public static class QuestionnaireUtil
{
    public const string QUESTION = "Question", LobbyPrizeQuestionnaire = "LobbyPrizeQuestionnaire";

    private const string
        StoryPrizeQuestionnaire_Name = "StoryPrizeQuestionnaire_",
        LobbyPrizeQuestionnaire_Name = "LobbyPrizeQuestionnaire_",
        StoryPrize_ItemList = "StoryPrize_ItemList",
        StoryPrize_ItemCount = "StoryPrize_ItemCount",
        LobbyPrize_ItemList = "LobbyPrize_ItemList",
        LobbyPrize_ItemCount = "LobbyPrize_ItemCount";

    // What the report has room for, and the mark of a question that was answered.
    private const int ReportedQuestions = 12, ReportedTexts = 5, Answered = 20_000_000;

    /// <summary>Millions to ones: a digit for each option.</summary>
    private static readonly int[] OptionMarks = [0, 100_000, 10_000, 1_000, 100, 10, 1];

    public static readonly string[] OPTIONS = ["Option1", "Option2", "Option3", "Option4", "Option5", "Option6"];

    public static string GetStoryPrizeQuestionnaireName(string storyCode) => StoryPrizeQuestionnaire_Name + storyCode;

    public static string GetLobbyPrizeQuestionnaireName(int id) => LobbyPrizeQuestionnaire_Name + id.ToString(CultureInfo.InvariantCulture);

    /// <summary>Null for none.</summary>
    public static List<ItemGroup>? GetQuestionnaireRewardList(QuestionnairePage page) => page switch
    {
        QuestionnairePage.LobbyPrize => GetPrizeReward(LobbyPrize_ItemList, LobbyPrize_ItemCount),
        QuestionnairePage.StoryPrize => GetPrizeReward(StoryPrize_ItemList, StoryPrize_ItemCount),
        _ => null,
    };

    public static List<ItemGroup>? GetPrizeReward(string itemKey, string countKey)
    {
        if (DataEntityManager.Instance.GetKVIntArray(itemKey) is not { } items || DataEntityManager.Instance.GetKVIntArray(countKey) is not { } counts)
            return null;
        if (items.Count() == counts.Count())
            return [.. items.Zip(counts, static (item, count) => new ItemGroup(item, count))];
        LogUtil.Error("[Questionnaire] Reward error!! {0} : {1}", items.Count(), counts.Count());
        return [];
    }

    /// <summary>Asks readers who have just finished the first chapter of their story, once.</summary>
    /// <returns>Whether the questions are open now.</returns>
    public static bool CheckStoryPrizeState()
    {
        var player = PlayerDataManager.Instance;
        if (player.LastStory.Length == 0 || player.GetStoryBrief(player.LastStory) is not { CurChapterIndex: > 1 }
            || player.GetQuestionnaireBonuses(GetStoryPrizeQuestionnaireName(player.LastStory)) != QuestionnaireBonusesState.NeverOpen
            || WindowManager.Instance?.LoadPanel<UIPopCommonQuestionnaire>(nameof(UIPopCommonQuestionnaire)) is not { } view)
            return false;
        view.Open();
        return true;
    }

    /// <summary>Tells the answers as the service counts them: a number for each question, and what was written.</summary>
    public static void SubmitData(string storyCode, QuestionnaireRecord questionnaireRecord, Dictionary<int, EntityQuestionnaire.Data> questionnaireList)
    {
        var (options, texts, written) = (new int[ReportedQuestions], new string[ReportedTexts], 0);
        foreach (var answer in questionnaireRecord.QuestionRecord)
        {
            if (!questionnaireList.TryGetValue(answer.QuestionID, out var question))
                continue;
            var isText = question.Type == (int)QuestionnaireType.ShortAnswer;
            if (answer.QuestionID is < 0 or >= ReportedQuestions || (isText && written == ReportedTexts))
            {
                LogUtil.Error($"[Questionnaire] The report has no room for the answer to question {answer.QuestionID}.");
                continue;
            }
            if (isText)
                texts[written++] = answer.content;
            options[answer.QuestionID] = Answered + (isText ? 0 : Digits(answer.option).Sum(static option => OptionMarks.ElementAtOrDefault(option)));
        }
        AnalyticsUtility.SuggestSubmit(storyCode, options, texts);
    }

    /// <summary>The options that an answer's code names: 134 is the first, the third and the fourth.</summary>
    internal static IEnumerable<int> Digits(int code) => code.ToString(CultureInfo.InvariantCulture).Select(static digit => digit - '0');
}
