namespace Quorvel.Audio;

/// <summary>
/// Plays the sound of its template with a volume of its own. The player's settings count from the next change of volume or mute on, and
/// when it is switched on again.
/// </summary>
public abstract class AudioControl : Component
{
    [Field] protected PlayableDirector playableDirector = null!;
    [Field] private AudioSource? audioSource;
    [Field] private float volume = 1;
    [Field] private bool mute;

    private bool isDirty = true;

    /// <summary>0 to 1.</summary>
    public float Volume
    {
        get => volume;
        set => (volume, isDirty) = (Math.Clamp(value, 0, 1), true);
    }

    public bool Mute
    {
        get => mute;
        set => (mute, isDirty) = (value, true);
    }

    /// <summary>What the player has set for sounds of this kind.</summary>
    protected abstract bool IsWanted { get; }

    /// <summary>The sound's object goes, too.</summary>
    public virtual void Stop()
    {
        playableDirector.Stop();
        Object.Destroy();
    }

    public void Pause() => playableDirector.Pause();

    public void Resume() => playableDirector.Resume();

    public Tween FadeIn(float start, float end, float duration)
    {
        Volume = start;
        return Fade(end, duration);
    }

    /// <param name="autoKill">It stops when it has faded.</param>
    public Tween FadeOut(float end, float duration, bool autoKill)
    {
        var fade = Fade(end, duration);
        return autoKill ? fade.OnComplete(Stop) : fade;
    }

    protected override void OnUpdate()
    {
        if (!isDirty)
            return;
        isDirty = false;
        if (!audioSource.Alive())
            return;
        audioSource.Volume = volume;
        audioSource.Mute = mute || !IsWanted;
    }

    protected override void OnDisable() => isDirty = true;

    private Tween Fade(float end, float duration) => Tween.Float(() => Volume, value => Volume = value, end, duration).For(this);
}
