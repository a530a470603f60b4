namespace Quorvel.Audio;

/// <summary>A sound that is gone when it has played.</summary>
public sealed class SFXControl : AudioControl
{
    /// <summary>False: it stays at its end, to be played again.</summary>
    [Field] private bool autoKillWhenTouchEnd = true;

    private Action? _onCompleteCallback;

    protected override bool IsWanted => Upstairs.Game.IsSoundOn;

    /// <param name="onCompleteCallback">When it stops, by itself or not.</param>
    public void Play(Action? onCompleteCallback, WrapMode wrapMode)
    {
        _onCompleteCallback = onCompleteCallback;
        playableDirector.Play(wrapMode);
    }

    public override void Stop()
    {
        // Whoever is told may stop it, too.
        var callback = _onCompleteCallback;
        _onCompleteCallback = null;
        callback?.Invoke();
        base.Stop();
    }

    protected override void OnUpdate()
    {
        if (autoKillWhenTouchEnd && playableDirector.Time == playableDirector.Duration)
            Stop();
        else
            base.OnUpdate();
    }
}
