using Quorvel;

/// <summary>Lets the reader pass the looks on offer and take one (<see cref="ConfirmAppearanceChoiceEvent"/>). One view serves one choice.</summary>
public abstract class UILookChoice : StoryAnimBase
{
    [Field] protected Button rightBtn = null!;
    [Field] protected Button leftBtn = null!;
    [Field] protected Animator Anim = null!;

    /// <summary>Seconds without a touch until the arrows call the reader.</summary>
    [Field] private float ArrowAnimWaitTime = 5;

    /// <summary>Money that the reader has spent since the choice came up.</summary>
    protected double payamount;

    protected LineGroupAppearanceChoice lgAppearanceChoice = null!;

    /// <summary>Of the option on show.</summary>
    protected int curIndex;

    /// <summary>Whether a swipe leads on.</summary>
    protected bool CouldDrag = true;

    /// <summary>The next look is on its way, or the text about it.</summary>
    protected bool isChanging;

    /// <summary>Turns by key that wait for the look on its way, those to the left below zero.</summary>
    private int waitingTurns;

    private Tween? idling;

    /// <summary>The reader wants a look behind the one on show: until it has come, nothing is taken.</summary>
    protected bool IsTurningOn => waitingTurns != 0;

    protected LineOption Option => lgAppearanceChoice.Options[curIndex];

    /// <summary>How many options are not hidden.</summary>
    protected int UnlockOptionCount => lgAppearanceChoice.Options.Count(static option => !ANTLRUtility.HasMetHideCondition(option));

    /// <summary>The next option that isn't hidden, around the end. When all are, the last one tried.</summary>
    public static int NextIndex(LineGroupAppearanceChoice choice, int index, ChoiceDirection direction)
    {
        var count = choice.Options.Count;
        for (var step = 0; step < count; step++)
        {
            index = (index + count + (int)direction) % count;
            if (!ANTLRUtility.HasMetHideCondition(choice.Options[index]))
                break;
        }
        return index;
    }

    public virtual void InitView(LineGroupAppearanceChoice group)
    {
        payamount = 0;
        lgAppearanceChoice = group;
        curIndex = Math.Max(0, group.Options.FindIndex(static option => !ANTLRUtility.HasMetHideCondition(option)));
    }

    public abstract void TryToggle(ChoiceDirection direction);

    public abstract void TryConfirm();

    public override void PreOpen() => Object.SetActive(true);

    /// <summary>The story goes on inside this call.</summary>
    public override void PostClose()
    {
        base.PostClose();
        Object.Destroy();
        TamberEventManager.Raise(new ConfirmAppearanceChoiceEvent(curIndex));
    }

    /// <summary>What the character wears now, and the letter.</summary>
    protected virtual void SaveData()
    {
        StoryUtility.SaveClosetData(lgAppearanceChoice.CharName);
        SaveLetter();
    }

    protected void SaveLetter() => StoryDirector.Instance.SaveChoice(lgAppearanceChoice.Tag, StoryUtility.ConvertIndexToChoiceLetter(curIndex));

    protected void SetNewIndex(ChoiceDirection direction) => curIndex = NextIndex(lgAppearanceChoice, curIndex, direction);

    protected void EnableToggle() => CouldDrag = leftBtn.Interactable = rightBtn.Interactable = true;

    protected void DisableToggle() => CouldDrag = leftBtn.Interactable = rightBtn.Interactable = false;

    protected void StartWaitCycle()
    {
        idling?.Kill();
        Anim.SetBool("IsShake", false);
        idling = DODelay(ArrowAnimWaitTime, () => Anim.SetBool("IsShake", true));
    }

    /// <summary>The reader has chosen.</summary>
    protected void StopWaiting()
    {
        idling?.Kill();
        idling = null;
    }

    protected override void OnUpdate()
    {
        if (Input.WasPointerPressed && idling is not null)
            StartWaitCycle();
        waitingTurns += CountPress(Key.Right) - CountPress(Key.Left);
        if (waitingTurns == 0 || isChanging)
            return;
        // Once round is where one stands.
        waitingTurns %= Math.Max(1, UnlockOptionCount);
        var step = Math.Sign(waitingTurns);
        waitingTurns = step != 0 && TryTurn(step < 0 ? leftBtn : rightBtn) ? waitingTurns - step : 0;
    }

    protected override void OnCreate()
    {
        leftBtn.Clicked.AddListener(() => TryToggle(ChoiceDirection.LEFT));
        rightBtn.Clicked.AddListener(() => TryToggle(ChoiceDirection.RIGHT));
    }

    protected override void OnEnable() => this.Listen<ChoicePaymentEvent>(OnPayment);

    /// <summary>A key that is held turns look after look, and stops where it is let go.</summary>
    private int CountPress(Key key) => Input.WasPressed(key) && !(isChanging && Input.WasRepeated(key)) ? 1 : 0;

    /// <summary>False: something lies over the arrow, or it can't be used now.</summary>
    private static bool TryTurn(Button arrow)
    {
        if (!Focus.IsReachable(arrow))
            return false;
        arrow.Click();
        // The next look has another price, and nobody has gone to that one yet.
        Focus.Set(null);
        return true;
    }

    private void OnPayment(ChoicePaymentEvent payment) => payamount += payment.PayCount;
}
