namespace Quorvel.Audio;

/// <summary>A piece of music.</summary>
public sealed class BGMControl : AudioControl
{
    protected override bool IsWanted => Upstairs.Game.IsMusicOn;

    /// <summary>From the beginning. Music with a loop goes on until it is stopped.</summary>
    public void Play() => playableDirector.Play(WrapMode.Hold);
}
