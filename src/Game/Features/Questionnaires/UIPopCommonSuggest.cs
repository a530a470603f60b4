namespace Quorvel.UI;

/// <summary>Asks readers who have answered a story's questions already what else they would like to tell.</summary>
public sealed class UIPopCommonSuggest : UIOrvaneAnimView
{
    [Field] private UIQuestion Question = null!;
    [Field] private UISuggest Suggest = null!;
    [Field] private UIActivePart ActivePart = null!;

    /// <summary>Id of the tip for those who send nothing.</summary>
    [Field] private string NotAnswerWarning = "";

    private static string StoryCode => StoryDirector.Instance.StoryCode;

    public override void Show()
    {
        base.Show();
        InitButton();
        InitSuggest();
    }

    public void InitButton()
    {
        ActivePart.InitSubmitPart();
        ActivePart.Submit.Clicked.AddListener(OnSubmitBtn);
    }

    public void InitSuggest()
    {
        Question.QuestionText.SetParam("Fullname", "FULLNAME_" + StoryCode, UITextLocalization.EParamKeyType.NonStory, refresh: true);
        Suggest.InitSuggest();
    }

    public void OnSubmitBtn()
    {
        if (!Suggest.IsAnswered())
        {
            UITipCache.Instance.AddTipsDict(NotAnswerWarning);
            return;
        }
        UITipCache.Instance.TakeBack(NotAnswerWarning);
        AnalyticsUtility.Feedback(StoryCode, Suggest.InputField.Text);
        Close();
    }

    public override void Close()
    {
        base.Close();
        ActivePart.Submit.Clicked.RemoveAllListeners();
    }
}

/// <summary>The field that the suggestion is written into.</summary>
public sealed class UISuggest : Component
{
    [Field] public SceneObject? Scroll;
    [Field] public TextInput InputField = null!;
    [Field] public Label? InputText;
    [Field] public SceneObject Content = null!;

    public void InitSuggest() => Layout.RebuildNow(Content);

    public bool IsAnswered() => !string.IsNullOrWhiteSpace(InputField.Text);
}
