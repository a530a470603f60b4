namespace Fablet.Engine;

/// <summary>Plays one sound of the loaded banks, with a volume of its own. What no bank knows is silent.</summary>
public sealed class AudioSource : Component
{
    private Voice? voice;
    private float? length;

    /// <summary>The score that it was made from, such as "interface/UI_Tab".</summary>
    [Field("sound")]
    public string Sound
    {
        get;
        set => (field, length) = (value, null);
    } = "";

    /// <summary>0 to 1.</summary>
    [Field("volume")]
    public float Volume
    {
        get;
        set
        {
            field = value;
            Tune();
        }
    } = 1;

    [Field("mute")]
    public bool Mute
    {
        get;
        set
        {
            field = value;
            Tune();
        }
    }

    /// <summary>It goes on where it stopped. Playing anew ends the pause.</summary>
    public bool IsPaused
    {
        get => voice?.IsPaused == true;
        set => voice?.IsPaused = value;
    }

    /// <summary>Seconds, once through.</summary>
    public float Length => length ??= SoundEngine.LengthOf(SoundBank.IdOf(Sound));

    /// <summary>From the beginning.</summary>
    public void Play()
    {
        Stop();
        // The sound's bank may have come since somebody asked.
        length = null;
        voice = SoundEngine.Play(SoundBank.IdOf(Sound), Mute ? 0 : Volume);
    }

    public void Stop()
    {
        if (voice is not null)
            SoundEngine.End(voice);
        voice = null;
    }

    protected internal override void OnDestroy() => Stop();

    private void Tune() => voice?.Volume = Mute ? 0 : Volume;
}
