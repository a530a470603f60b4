using Quorvel;

/// <summary>What chats and feeds have in common: messages come one by one, and stay. A tap on the telephone takes the story on.</summary>
public abstract class UIPhoneScreen : UIDeviceView
{
    [Field] protected Button screenBtn = null!;

    /// <summary>On the list, which is dragged, too.</summary>
    [Field] protected Button scrollBtn = null!;

    [Field] protected float IN_TIME = 0.66f;
    [Field] protected float OUT_TIME = 0.17f;

    private bool wasWaiting;
    private Tween? closing;

    /// <summary>Pictures on this screen that still cost something.</summary>
    public int PaymentPoint { get; private set; }

    /// <summary>The part below the header.</summary>
    protected abstract UIPhoneInteractableArea Area { get; }

    /// <summary>Without an id nobody will come back to this conversation.</summary>
    protected abstract string ConversationID { get; }

    /// <summary>The way out; ends when the view is gone.</summary>
    public Tween Close(bool isInstant)
    {
        DeactiveScreenBtn();
        if (isInstant)
        {
            PostClose();
            return new Sequence();
        }
        anim?.Play("out");
        return closing = Tweens.Call(OUT_TIME, PostClose).OwnedBy(Object);
    }

    /// <summary>Also when the conversation goes on while its telephone is still being put away.</summary>
    protected void Show()
    {
        if (closing is { IsActive: true })
        {
            closing.Kill();
            anim?.Play("in");
        }
        Object.SetActive(true);
        DeactiveScreenBtn();
    }

    public override void PostClose()
    {
        base.PostClose();
        if (ConversationID == "")
            Object.Destroy();
    }

    public virtual void DisplayChoice(LineGroupChoice group)
    {
        // It may be the first thing that a returning reader sees here.
        ScreenCatcher?.ToggleActive(false);
        DeactiveScreenBtn();
        Area.DisplayChoice(group);
    }

    /// <summary>The reader can tap the story on.</summary>
    public void ActiveScreenBtn()
    {
        screenBtn.Object.SetActive(true);
        scrollBtn.Enabled = true;
        wasWaiting = false;
        WaitForTap(OnClick);
    }

    public void DeactiveScreenBtn()
    {
        screenBtn.Object.SetActive(false);
        scrollBtn.Enabled = false;
        WaitForTap(null);
    }

    /// <summary>The message has been read.</summary>
    public virtual void OnClick()
    {
        TamberEventManager.Raise(new ClickScreenEvent());
        DeactiveScreenBtn();
        Interpreter.EndExecute();
    }

    /// <summary>The reader looks at a picture, or is asked about one.</summary>
    public void Pause()
    {
        wasWaiting |= screenBtn.Object.ActiveSelf;
        DeactiveScreenBtn();
    }

    /// <summary>Goes on waiting for the tap that it waited for before.</summary>
    public void Resume()
    {
        Area.Arrival = Arrival.Now;
        if (wasWaiting)
            ActiveScreenBtn();
    }

    protected void ChangePaymentPoint(int change)
    {
        PaymentPoint += change;
        TamberEventManager.Raise(new PicturesForSaleEvent());
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // The conversation goes on, with pictures from before.
        if (PaymentPoint > 0)
            TamberEventManager.Raise(new PicturesForSaleEvent());
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (PaymentPoint > 0)
            TamberEventManager.Raise(new PicturesForSaleEvent());
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        screenBtn.Clicked.AddListener(OnClick);
        scrollBtn.Clicked.AddListener(OnClick);
    }

    /// <summary>A message comes up that waits for the reader.</summary>
    protected void BeginMessage(bool isInstant)
    {
        if (isInstant)
            return;
        ScreenCatcher?.ToggleActive(false);
        ActiveScreenBtn();
    }
}
