using Quorvel;
using Quorvel.History;

/// <summary>Complete looks, on a character at full height. They are never paid for.</summary>
public sealed class UIWholeBodyChoiceModern : UILookChoice
{
    [Field] private SceneObject Mask = null!;
    [Field] private Button confirmBtn = null!;

    /// <summary>The arrows: one look alone needs none.</summary>
    [Field] private SceneObject topArea = null!;

    /// <summary>Takes the taps while the view leaves.</summary>
    [Field] private SceneObject topMask = null!;

    // Seconds. The way out is shorter when there was nothing to choose.
    [Field] private float InAnimTime = 0.417f, ChangeAnimTime = 1.05f, outAnimTime = 2.917f, out2AnimTime = 0.834f;

    private static StoryDisplayManager Display => StoryDisplayManager.Instance;

    public override void InitView(LineGroupAppearanceChoice group)
    {
        base.InitView(group);
        Mask.Name = "Mask_" + group.Tag;
        topMask.SetActive(false);
        PreOpen();
        topArea.SetActive(UnlockOptionCount > 1);
        Display.CamManager.DoCharZoom(ZoomSettings.Current.GetScalingData(ZoomType.WholeBodyChoice));
        var shield = UnreadShield.Raise(Object);
        RecordTween(new Sequence().Append(Display.DoWholeBodyZoom()).AppendCallback(() => Anim.Play("in")).AppendInterval(InAnimTime).AppendCallback(() =>
        {
            shield.CameAt = Time.Now;
            StartWaitCycle();
        }));
    }

    public override void TryToggle(ChoiceDirection direction)
    {
        isChanging = true;
        DisableToggle();
        Anim.Play("change");
        TamberEventManager.Raise(new ClickScreenEvent());
        SetNewIndex(direction);
        RecordTween(Display.RefreshAppearanceChoice(direction));
        DODelay(ChangeAnimTime, () =>
        {
            isChanging = false;
            EnableToggle();
            StartWaitCycle();
        });
    }

    public override void TryConfirm()
    {
        if (IsTurningOn)
            return;
        TamberEventManager.Raise(new ClickScreenEvent());
        StopWaiting();
        DisableToggle();
        confirmBtn.Interactable = false;
        topMask.SetActive(true);
        SaveData();
        Display.LookChoiceShowEmotion(LookChoiceSettings.Current.SmileDelay);
        StoryUtility.TrackEventStoryChoice(lgAppearanceChoice, curIndex, payamount);
        Anim.Play("confirm");
        DODelay(UnlockOptionCount > 1 ? outAnimTime : out2AnimTime, () =>
        {
            var director = StoryDirector.Instance;
            TamberEventManager.Raise(new HistoryOptionDataEvent(Option, lgAppearanceChoice.LookPart, director.StoryCode, director.ChapterIndex,
                lgAppearanceChoice.Tag, lgAppearanceChoice.AcessoryPart));
            PostClose();
        });
    }

    public override void PostClose()
    {
        Display.CamManager.DoRecoveryImmediately();
        base.PostClose();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmBtn.Clicked.AddListener(TryConfirm);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        TamberEventManager.Raise(new HideHUDMenuEvent());
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        TamberEventManager.Raise(new ShowHUDMenuEvent());
    }
}
