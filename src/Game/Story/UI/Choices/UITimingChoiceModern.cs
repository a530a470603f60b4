using System.Globalization;

/// <summary>A clock that burns down beside the question.</summary>
public sealed class UITimingChoiceModern : UITimingChoiceBase
{
    [Field] private TimeClock TimeClock = null!;

    private int CountDown;
    private Tween? countdown;

    public override void StartTimer()
    {
        StopTimer();
        CountDown = (int)time;
        TimeClock.Begin(CountDown);
        TimeClock.ChangeNumberFunc = ChangeNumber;
        var run = new Sequence().Append(TimeClock.Empty(time));
        for (var second = 1; second <= CountDown; second++)
            run.InsertCallback(second, TimeClock.ChangeNumber);
        RecordTween(countdown = run.OnComplete(() =>
        {
            defaultCall?.Invoke();
            Close();
        }));
    }

    public override void Close()
    {
        base.Close();
        PostClose();
    }

    /// <summary>Time passes only while the reader could answer, whatever it is that keeps them from it.</summary>
    protected override void OnUpdate()
    {
        if (uiMainChoice.CanAnswer)
            countdown?.Play();
        else
            countdown?.Pause();
    }

    private void ChangeNumber() => TimeClock.Show(--CountDown);
}

/// <summary>The face of a clock: a ring that empties around the seconds left.</summary>
public sealed class TimeClock : Component
{
    [Field] private Image SliderImage = null!;
    [Field] private Label TimeCount = null!;

    /// <summary>Stirs at every "tick".</summary>
    [Field] private Animator TimeAnim = null!;

    [Field] private Color StartColor = Color.White, EndColor = Color.White;

    /// <summary>What <see cref="ChangeNumber"/> does.</summary>
    public Action? ChangeNumberFunc { get; set; }

    public void Begin(int seconds)
    {
        (SliderImage.FillAmount, SliderImage.Color) = (1, StartColor);
        Show(seconds);
    }

    public Tween Empty(float seconds) => new Sequence()
        .Append(SliderImage.FillTo(0, seconds).Ease(Ease.Linear))
        .Join(SliderImage.ColorTo(EndColor, seconds).Ease(Ease.Linear));

    public void Show(int seconds) => TimeCount.Text = seconds.ToString(CultureInfo.InvariantCulture);

    /// <summary>A second has passed.</summary>
    public void ChangeNumber()
    {
        ChangeNumberFunc?.Invoke();
        TimeAnim.Play("tick");
    }
}
