namespace Quorvel.UI;

/// <summary>A row with a switch. A tap moves nothing by itself: it may first lead to a question.</summary>
public sealed class UISwitch : Component
{
    private const float Seconds = 0.16f;

    [Field] private Button button = null!;
    [Field] private SceneObject knob = null!;

    /// <summary>Covers the grey track while the switch is on.</summary>
    [Field] private Graphic track = null!;

    /// <summary>How far the knob stands from the middle.</summary>
    [Field] private float reach = 28;

    public bool IsOn { get; private set; }

    public UIEvent Clicked => button.Clicked;

    /// <summary>Flips it before the player's eyes.</summary>
    public void Toggle()
    {
        IsOn = !IsOn;
        Stop();
        knob.Box.AnchorXTo(IsOn ? reach : -reach, Seconds).Ease(Ease.OutQuad);
        track.FadeTo(IsOn ? 1 : 0, Seconds);
    }

    public void SetQuietly(bool isOn)
    {
        IsOn = isOn;
        Stop();
        knob.Box.AnchoredPosition = knob.Box.AnchoredPosition with { X = isOn ? reach : -reach };
        track.Alpha = isOn ? 1 : 0;
    }

    private void Stop()
    {
        Tweens.KillTarget(knob);
        Tweens.KillTarget(track);
    }
}
