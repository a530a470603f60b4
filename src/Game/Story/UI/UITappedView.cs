using Quorvel;

/// <summary>Where a tap takes the story on, auto-play taps, too.</summary>
public abstract class UITappedView : StoryAnimBase
{
    private Action? tap;
    private AutoPlayTimer? autoPlayTimer;

    /// <summary>The reader's next tap does something.</summary>
    public bool IsWaiting => tap is not null;

    protected override void OnEnable() => this.Listen<AutoPlaySwitchEvent>(OnAutoPlaySwitch);

    protected override void OnDisable() => WaitForTap(null);

    /// <param name="action">What the reader's next tap does; null when there is nothing to tap.</param>
    protected void WaitForTap(Action? action)
    {
        tap = action;
        autoPlayTimer?.Stop();
        if (action is not null && StoryDirector.Instance.IsAutoPlay)
            (autoPlayTimer ??= new AutoPlayTimer(Object)).Start(action);
    }

    private void OnAutoPlaySwitch(AutoPlaySwitchEvent _) => WaitForTap(tap);
}
