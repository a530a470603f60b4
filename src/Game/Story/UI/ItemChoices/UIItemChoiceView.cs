using Quorvel;

/// <summary>A choice whose options are things. A tap selects one, the button below takes it. One view serves one choice.</summary>
public sealed class UIItemChoiceView : StoryAnimBase
{
    /// <summary>Seconds in which the view fades; then the story goes on.</summary>
    [Field] private float _CloseDelayTime = 0.3f;

    [Field] private CanvasGroup Chrome = null!;
    [Field] private UIItemChoiceGroup itemChoiceGroup = null!;
    [Field] private UIItemChoiceBottom itemChoiceBottom = null!;
    [Field] private SceneObject Content = null!;

    private LineGroupChoice _lineGroupChoice = null!;

    /// <summary>Money that the reader has spent since the choice came up.</summary>
    private double payamount;

    public void Init(LineGroupChoice lgc)
    {
        _lineGroupChoice = lgc;
        Content.Name = "Content_" + lgc.Tag;
        itemChoiceBottom.Init(lgc, OnClickBottomButton);
        itemChoiceGroup.Init(lgc, OnClickItemButton);
        ActivitiesBesideChoice.Show();
    }

    public override void Open() => Object.SetActive(true);

    public override void Close()
    {
        ActivitiesBesideChoice.Hide();
        RecordTween(Chrome.FadeTo(0, _CloseDelayTime).OnComplete(() =>
        {
            PostClose();
            Object.Destroy();
            StoryDirector.Instance.ScriptInterpreter.EndExecute();
        }));
    }

    protected override void OnEnable()
    {
        TamberEventManager.Raise(new HideHUDMenuEvent());
        this.Listen<ChoicePaymentEvent>(OnPayment);
    }

    protected override void OnDisable()
    {
        TamberEventManager.Raise(new HideDiamondStatusEvent());
        TamberEventManager.Raise(new ShowHUDMenuEvent());
    }

    private void OnClickItemButton(LineOption option)
    {
        itemChoiceBottom.ChangeToChoice(option);
        TamberEventManager.Raise(new ClickScreenEvent());
    }

    private void OnClickBottomButton(LineOption option)
    {
        TamberEventManager.Raise(new ClickScreenEvent());
        StoryUtility.TrackEventStoryChoice(_lineGroupChoice, _lineGroupChoice.Options.IndexOf(option), payamount);
        Close();
    }

    private void OnPayment(ChoicePaymentEvent payment) => payamount += payment.PayCount;
}
