/// <summary>What a film does at its end.</summary>
public enum WrapMode { Hold, Loop, None }

/// <summary>Plays something from its beginning to its end, and knows where it is: the animation and the sound beside it, or just so many seconds.</summary>
public sealed class PlayableDirector : Component
{
    private const string PlayState = "play";

    /// <summary>Seconds; 0: as long as the animation's state "play", else as the sound.</summary>
    [Field] private float duration;

    private WrapMode wrapMode;

    public float Duration =>
        duration > 0 ? duration
        : Get<Animator>()?.GetClipLength(PlayState) is { } seconds and > 0 ? seconds
        : Get<AudioSource>()?.Length ?? 0;

    /// <summary>Seconds, from 0 to exactly the end.</summary>
    public float Time { get; private set; }

    public bool IsPlaying { get; private set; }

    public void Play(WrapMode wrapMode)
    {
        (this.wrapMode, Time, IsPlaying) = (wrapMode, 0, true);
        if (Get<Animator>() is { } animator && animator.GetClipLength(PlayState) > 0)
            animator.Play(PlayState);
        Get<AudioSource>()?.Play();
    }

    public void Pause() => SetPlaying(false);

    public void Resume() => SetPlaying(true);

    public void Stop()
    {
        Get<AudioSource>()?.Stop();
        SetPlaying(false);
        Time = 0;
    }

    protected override void OnUpdate()
    {
        if (!IsPlaying)
            return;
        Time = Math.Min(Duration, Time + Fablet.Engine.Time.Delta);
        if (Time < Duration || wrapMode == WrapMode.Hold)
            return;
        if (wrapMode == WrapMode.Loop && Duration > 0)
            Play(WrapMode.Loop);
        else
            IsPlaying = false;
    }

    private void SetPlaying(bool isPlaying)
    {
        IsPlaying = isPlaying;
        Get<Animator>()?.Enabled = isPlaying;
        Get<AudioSource>()?.IsPaused = !isPlaying;
    }
}
