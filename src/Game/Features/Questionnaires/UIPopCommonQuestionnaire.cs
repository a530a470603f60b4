using System.Globalization;
using Quorvel.Questionnaire;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player's answers to some questions went on.</summary>
public sealed class QuestionnaireStateChangeEvent : TamberGameEvent;

/// <summary>What the questionnaire shows below the question.</summary>
public enum QuestionnaireViewPart { SingleChoice, MultipleChoice, ShortAnswer, Prize }

/// <summary>Asks one question after the other, remembers where the player stopped, and gives the prize.</summary>
public sealed class UIPopCommonQuestionnaire : UIOrvaneAnimView
{
    [Field] private UIRect Bg = null!;
    [Field] private UIQuestion Question = null!;
    [Field] private UISingleChoice SingleChoice = null!;
    [Field] private UIMultipleChoice MultipleChoice = null!;
    [Field] private UIShortAnswer ShortAnswer = null!;
    [Field] private UIPrize Prize = null!;
    [Field] private UIActivePart ActivePart = null!;
    [Field] private Image? Bar;

    /// <summary>Ids of the tips for those who go on without an answer.</summary>
    [Field] private string NotSelectWarning = "", NotAnswerWarning = "";

    private Dictionary<int, EntityQuestionnaire.Data> QuestionnaireList = [];
    private QuestionnaireRecord QuestionnaireRecord = null!;
    private List<ItemGroup> Reward = [];
    private IQuestionnaireAnswer? answer;
    private string QuestionnaireName = "", EmptyWarning = "";

    /// <summary>Counted from 1. Which question is asked there can depend on the answers before.</summary>
    private int CurProgress;

    private int CurQuestionID;

    private bool isPaying;

    public QuestionnairePage Page { get; set; }

    private static string StoryCode => PlayerDataManager.Instance.LastStory;

    private int ProgressMax => QuestionnaireRecord.ProgressMax;

    private Question Stored => QuestionnaireRecord.QuestionRecord[CurProgress - 1];

    public void ChangePage(QuestionnairePage page) => Page = page;

    public override void Show()
    {
        base.Show();
        AnalyticsUtility.SuggestUnlock(StoryCode);
        QuestionnaireName = Page == QuestionnairePage.LobbyPrize
            ? QuestionnaireUtil.GetLobbyPrizeQuestionnaireName(DataEntityManager.Instance.GetKVInt(QuestionnaireUtil.LobbyPrizeQuestionnaire))
            : QuestionnaireUtil.GetStoryPrizeQuestionnaireName(StoryCode);
        QuestionnaireList = DataEntityManager.Instance.GetQuestionnaireList(Page) ?? [];
        QuestionnaireRecord = UserDataManager.Instance.GetOrCreateQuestionnaireRecord(QuestionnaireName, Page);
        Reward = QuestionnaireUtil.GetQuestionnaireRewardList(Page) ?? [];
        // There may be more questions than when the record was made, or fewer.
        while (QuestionnaireRecord.QuestionRecord.Count < ProgressMax)
            QuestionnaireRecord.QuestionRecord.Add(new Question());
        CurProgress = Math.Clamp(QuestionnaireRecord.Progress, 1, Math.Max(1, ProgressMax));
        ActivePart.Last?.Clicked.AddListener(OnLastBtn);
        ActivePart.Next?.Clicked.AddListener(OnNextBtn);
        ActivePart.Submit.Clicked.AddListener(OnSubmitBtn);
        ActivePart.Select?.Clicked.AddListener(OnSelectBtn);
        RefreshQuestion();
    }

    public override void Close()
    {
        base.Close();
        foreach (var button in (Button?[])[ActivePart.Last, ActivePart.Next, ActivePart.Submit, ActivePart.Select])
            button?.Clicked.RemoveAllListeners();
    }

    public void OnLastBtn()
    {
        if (CurProgress <= 1)
            return;
        CurProgress--;
        Turn();
    }

    public void OnNextBtn()
    {
        if (!StoreAnswer())
            return;
        var next = CheckJump();
        CurProgress++;
        // The answer that stands there belongs to another question.
        if (CurProgress <= ProgressMax && Stored.QuestionID != next)
            QuestionnaireRecord.QuestionRecord[CurProgress - 1] = new Question { QuestionID = next };
        UserDataManager.Instance.SetQuestionnaireRecord(QuestionnaireName, QuestionnaireRecord);
        Turn();
    }

    public void OnSubmitBtn()
    {
        if (!StoreAnswer())
            return;
        UserDataManager.Instance.SetQuestionnaireRecord(QuestionnaireName, QuestionnaireRecord);
        QuestionnaireUtil.SubmitData(StoryCode, QuestionnaireRecord, QuestionnaireList);
        if (Reward.Count > 0)
        {
            PlayerDataManager.Instance.SetQuestionnaireBonuses(QuestionnaireName, QuestionnaireBonusesState.Submitted);
            Turn();
            return;
        }
        SetAwarded();
        Close();
    }

    public void OnSelectBtn()
    {
        if (isPaying)
            return;
        isPaying = true;
        // What comes in place of clothes would be added again by the next try.
        List<ItemGroup> reward = [.. Reward];
        PlayerDataManager.Instance.AddItems(reward, false, "QuizReward_" + QuestionnaireName, (_, _, _) =>
        {
            SetAwarded();
            UIPopCommonReward.PopReward(reward, null, null);
            if (this.Alive())
                Close();
        }, () => isPaying = false, ItemSource.res_question, -1);
    }

    private void SetAwarded()
    {
        PlayerDataManager.Instance.SetQuestionnaireBonuses(QuestionnaireName, QuestionnaireBonusesState.Awarded);
        TamberEventManager.Raise(new QuestionnaireStateChangeEvent());
    }

    /// <summary>The next tap is for the question or the prize that has just come, once it can have been read.</summary>
    private void Turn()
    {
        ShieldWhatChanges();
        RefreshQuestion();
    }

    private void RefreshQuestion()
    {
        CurQuestionID = CurProgress == 1 || Stored.QuestionID == 0 ? 1 : Stored.QuestionID;
        var state = PlayerDataManager.Instance.GetQuestionnaireBonuses(QuestionnaireName);
        if (state == QuestionnaireBonusesState.Awarded)
            return;
        if (state == QuestionnaireBonusesState.Submitted)
        {
            ShowOnly(QuestionnaireViewPart.Prize);
            Question.Object.SetActive(false);
            Prize.ShowPrize(Reward);
            ActivePart.InitSelectPart();
        }
        else
        {
            if (state == QuestionnaireBonusesState.NeverOpen)
            {
                PlayerDataManager.Instance.SetQuestionnaireBonuses(QuestionnaireName, QuestionnaireBonusesState.Answering);
                TamberEventManager.Raise(new QuestionnaireStateChangeEvent());
            }
            InitQuestion();
            if (CurProgress < ProgressMax)
            {
                ActivePart.InitAnswerPart();
                if (ActivePart.Last.Alive())
                    ActivePart.Last.Interactable = CurProgress > 1;
            }
            else
                ActivePart.InitSubmitPart();
        }
        Layout.RebuildNow(Bg);
    }

    private void InitQuestion()
    {
        answer = null;
        EmptyWarning = "";
        if (Question.ProgressText is { } progress)
            progress.Text = $"({CurProgress}/{ProgressMax})";
        if (Bar.Alive())
            Bar.FillAmount = CurProgress / (float)Math.Max(1, ProgressMax);
        Question.QuestionText.ShowWords(Text(QuestionnaireUtil.QUESTION));
        var question = QuestionnaireList.GetValueOrDefault(CurQuestionID);
        List<string> options = [.. QuestionnaireUtil.OPTIONS.Take(question?.QuestionJump.Count ?? 0).Select(Text)];
        switch ((QuestionnaireType)(question?.Type ?? 0))
        {
            case QuestionnaireType.SingleChoice:
                Ask(SingleChoice, QuestionnaireViewPart.SingleChoice, NotSelectWarning, "SINGLECHOICE_SELECT");
                SingleChoice.InitSingleChoice(options);
                break;
            case QuestionnaireType.MultipleChoice:
                Ask(MultipleChoice, QuestionnaireViewPart.MultipleChoice, NotSelectWarning, "MULTIPLECHOICE_SELECT");
                MultipleChoice.InitMultipleChoice(options);
                break;
            case QuestionnaireType.ShortAnswer:
                Ask(ShortAnswer, QuestionnaireViewPart.ShortAnswer, NotAnswerWarning, "");
                ShortAnswer.InitShortAnswer(options.FirstOrDefault() ?? "");
                break;
            case var type:
                LogUtil.Error("[Questionnaire] QuestionnaireType is out of enum! " + type);
                ShowOnly(null);
                break;
        }
        answer?.ShowRecordInfo(Stored);
        LetWrite();
        Question.ForceRebuild();
    }

    /// <summary>Where words are asked for, the keyboard writes them at once.</summary>
    private void LetWrite()
    {
        if (answer is UIShortAnswer words)
            words.InputField.Activate();
    }

    private void Ask(IQuestionnaireAnswer asked, QuestionnaireViewPart part, string emptyWarning, string label)
    {
        (answer, EmptyWarning) = (asked, emptyWarning);
        ShowOnly(part);
        if (Question.TypeLabelText is not { } type)
            return;
        type.Object.SetActive(label.Length > 0);
        type.text = label;
    }

    private void ShowOnly(QuestionnaireViewPart? shown)
    {
        SingleChoice.Object.SetActive(shown == QuestionnaireViewPart.SingleChoice);
        MultipleChoice.Object.SetActive(shown == QuestionnaireViewPart.MultipleChoice);
        ShortAnswer.Object.SetActive(shown == QuestionnaireViewPart.ShortAnswer);
        Prize.Object.SetActive(shown == QuestionnaireViewPart.Prize);
    }

    /// <summary>False when there is no answer yet.</summary>
    private bool StoreAnswer()
    {
        if (answer?.IsAnswered() != true)
        {
            UITipCache.Instance.AddTipsDict(EmptyWarning);
            LetWrite();
            return false;
        }
        UITipCache.Instance.TakeBack(EmptyWarning);
        var given = answer.AnswerInfo();
        given.QuestionID = CurQuestionID;
        QuestionnaireRecord.QuestionRecord[CurProgress - 1] = given;
        QuestionnaireRecord.Progress = CurProgress + 1;
        return true;
    }

    private int CheckJump()
    {
        var question = QuestionnaireList.GetValueOrDefault(CurQuestionID);
        if (question?.Type == (int)QuestionnaireType.SingleChoice && question.QuestionJump.ElementAtOrDefault(Stored.option - 1) is not 0 and var jump)
            return jump;
        return QuestionnaireList.Values.FirstOrDefault(row => row.QuestionPrograss == CurProgress + 1)?.ID ?? CurQuestionID + 1;
    }

    private string Text(string part)
    {
        var id = $"{Page}_ID{CurQuestionID}_{part}";
        return ANTLRUtility.Replace(DataEntityManager.Instance.TranslateText(id), '{', '}', Resolve);
    }

    /// <summary>Questions can name earlier answers and the people of the story.</summary>
    private string Resolve(string name)
    {
        if (name.StartsWith("Answer", StringComparison.Ordinal))
        {
            var place = name["Answer".Length..].TrimStart('_').Replace("Q", "");
            if (!int.TryParse(place, CultureInfo.InvariantCulture, out var index))
                return "";
            var known = QuestionnaireRecord.QuestionRecord.ElementAtOrDefault(index - 1);
            return known is null ? "" : RichText.Escape(StoryDirector.Instance.SDM.GetCustomName(known.content));
        }
        if (!name.StartsWith("Fullname", StringComparison.Ordinal))
            return "";
        var code = name["Fullname".Length..].TrimStart('_');
        var character = DataEntityManager.Instance.TranslateText("FULLNAME_" + (code.Length > 0 ? code : StoryCode));
        return RichText.Escape(StoryDirector.Instance.SDM.GetFirstName(character));
    }
}
