using System.Globalization;
using Quorvel.Questionnaire;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Where a question is answered.</summary>
public interface IQuestionnaireAnswer
{
    bool IsAnswered();

    Question AnswerInfo();

    /// <summary>What the player had answered.</summary>
    void ShowRecordInfo(Question record);
}

/// <summary>One option. Its object is named by its number.</summary>
public sealed class UIQuestionnaireChoice : Component
{
    [Field] public Toggle ChoiceToggle = null!;
    [Field] private SceneObject Checkmark = null!;
    [Field] public UITextLocalization ChoiceLabel = null!;

    protected override void OnCreate() => ChoiceToggle.Changed.AddListener(Checkmark.SetActive);
}

/// <summary>Options to pick from.</summary>
public abstract class UIQuestionnaireChoices : Component, IQuestionnaireAnswer
{
    [Field] private UIQuestionnaireChoice QuestionnaireChoiceTemplate = null!;
    [Field] private UIRect RectTrans = null!;

    protected readonly List<UIQuestionnaireChoice> QuestionnaireChoiceList = [];

    protected IEnumerable<UIQuestionnaireChoice> Picked => QuestionnaireChoiceList.Where(static choice => choice.ChoiceToggle.IsOn);

    public abstract bool IsAnswered();

    public abstract Question AnswerInfo();

    public void ShowRecordInfo(Question record)
    {
        if (record.option == 0)
            return;
        foreach (var option in QuestionnaireUtil.Digits(record.option))
            if (option > 0 && option <= QuestionnaireChoiceList.Count)
                QuestionnaireChoiceList[option - 1].ChoiceToggle.IsOn = true;
    }

    protected void Init(IReadOnlyList<string> choiceList)
    {
        if (QuestionnaireChoiceList.Count == 0)
            QuestionnaireChoiceList.Add(QuestionnaireChoiceTemplate);
        for (var i = 0; i < choiceList.Count; i++)
        {
            var choice = CellList.At(QuestionnaireChoiceList, i);
            choice.Object.Name = (i + 1).ToString(CultureInfo.InvariantCulture);
            choice.ChoiceLabel.ShowWords(choiceList[i]);
        }
        CellList.HideFrom(QuestionnaireChoiceList, choiceList.Count);
        foreach (var choice in QuestionnaireChoiceList)
            choice.ChoiceToggle.IsOn = false;
        Layout.RebuildNow(RectTrans);
    }

    protected static string TextOf(UIQuestionnaireChoice choice) => choice.ChoiceLabel.TargetText?.Text ?? "";
}

public sealed class UISingleChoice : UIQuestionnaireChoices
{
    public void InitSingleChoice(IReadOnlyList<string> choiceList) => Init(choiceList);

    public override bool IsAnswered()
    {
        var picked = Picked.Take(2).ToList();
        if (picked.Count == 2)
            LogUtil.Error("[Questionnaire] Single choice over one choice! " + picked[1].Object.Name);
        return picked.Count == 1;
    }

    public override Question AnswerInfo() => new() { option = int.Parse(Picked.First().Object.Name, CultureInfo.InvariantCulture), content = TextOf(Picked.First()) };
}

public sealed class UIMultipleChoice : UIQuestionnaireChoices
{
    public void InitMultipleChoice(IReadOnlyList<string> choiceList) => Init(choiceList);

    public override bool IsAnswered() => Picked.Any();

    public override Question AnswerInfo() =>
        new() { option = int.Parse(string.Concat(Picked.Select(static choice => choice.Object.Name)), CultureInfo.InvariantCulture), content = TextOf(Picked.Last()) };
}

public sealed class UIShortAnswer : Component, IQuestionnaireAnswer
{
    [Field] public TextInput InputField = null!;
    [Field] private UITextLocalization Placeholder = null!;

    public void InitShortAnswer(string tip)
    {
        InputField.Text = "";
        Placeholder.ShowWords(tip);
    }

    /// <summary>Enter, pressed for the next question, leaves an empty line here.</summary>
    public bool IsAnswered() => !string.IsNullOrWhiteSpace(InputField.Text);

    public Question AnswerInfo() => new() { option = 1, content = InputField.Text };

    public void ShowRecordInfo(Question record)
    {
        if (record.option != 0)
            InputField.Text = record.content;
    }
}

/// <summary>Thanks for the answers.</summary>
public sealed class UIPrize : Component
{
    [Field] private Label Diamonds = null!, Tickets = null!, Coins = null!;

    public void ShowPrize(IReadOnlyList<ItemGroup> reward)
    {
        foreach (var (label, item) in ((Label, Item)[])[(Diamonds, Item.Diamond), (Tickets, Item.Ticket), (Coins, Item.Coin)])
        {
            var count = reward.Where(group => group.ItemId == (int)item).Sum(static group => group.ItemCount);
            label.Text = count.ToString(CultureInfo.InvariantCulture);
            label.Object.Parent?.SetActive(count > 0);
        }
    }
}
