namespace Fablet.Engine;

/// <summary>Where the mixed sound goes: 44,100 samples a second, left and right in turn.</summary>
public interface ISoundDevice : IDisposable
{
    /// <summary>False once it is started: this machine has no sound, and nothing will ever be fetched.</summary>
    bool HasSound => true;

    /// <param name="render">Fills a span with the next samples; any thread may call it, one at a time.</param>
    void Start(RenderSound render);

    void SetPaused(bool paused);
}

public delegate void RenderSound(Span<float> samples);
