using System.Globalization;
using System.Numerics;

/// <summary>A clock that burns down beside the question.</summary>
public sealed class UITimingChoiceModern : UITimingChoiceBase
{
    /// <summary>How far it may stand on the question: less than the question's text is away from the edge.</summary>
    private const float OnQuestion = 36;

    [Field] private TimeClock TimeClock = null!;

    private int CountDown;
    private Tween? countdown;
    private Vector2 usualPlace;

    public override void StartTimer()
    {
        StopTimer();
        FindPlace();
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

    protected override void OnCreate() => usualPlace = Object.Box.AnchoredPosition;

    protected override void OnEnable() => Screen.Resized += FindPlace;

    protected override void OnDisable() => Screen.Resized -= FindPlace;

    /// <summary>Time passes only while the reader could answer, whatever it is that keeps them from it.</summary>
    protected override void OnUpdate()
    {
        if (uiMainChoice.CanAnswer)
            countdown?.Play();
        else
            countdown?.Pause();
    }

    /// <summary>Above a question that is long enough to reach up to it.</summary>
    private void FindPlace()
    {
        var clock = Object.Box;
        clock.AnchoredPosition = usualPlace;
        if (uiMainChoice.Question is { } question)
            clock.AnchoredPosition += new Vector2(0, Math.Max(0, question.Box.AreaIn(clock).Top - clock.Area.Y - OnQuestion));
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
