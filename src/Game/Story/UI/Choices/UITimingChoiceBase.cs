using System.Globalization;
using Quorvel;

/// <summary>Counts down the time for a choice, then takes its default option.</summary>
public abstract class UITimingChoiceBase : StoryAnimBase
{
    protected UIMainChoiceBase uiMainChoice = null!;

    /// <summary>Seconds.</summary>
    protected float time;

    protected Action? defaultCall;

    /// <param name="defaultCall">What a tap on the default option does.</param>
    public virtual void Init(UIMainChoiceBase uiMainChoice, Action defaultCall)
    {
        (this.uiMainChoice, this.defaultCall) = (uiMainChoice, defaultCall);
        var seconds = uiMainChoice.LineGroupChoice.ChoiceParamDict?.GetValueOrDefault(CommandConstants.TIME);
        if (!float.TryParse(seconds, CultureInfo.InvariantCulture, out time))
            LogUtil.Error($"[Script] The time of a choice is no number of seconds: {seconds}");
        Object.SetActive(true);
    }

    public abstract void StartTimer();

    /// <summary>The default option won't be taken any more.</summary>
    public virtual void StopTimer() => _tweenRecorder.KillAllTweens();
}
