using NVorbis;

namespace Fablet.Engine;

/// <summary>
/// One sound that plays. It is decoded a little ahead into a ring of samples; the mixer takes them out. One thread writes, another reads.
/// </summary>
/// <param name="isOwned">Somebody holds it and ends it: events for the same sound leave it alone.</param>
internal sealed class Voice(BankSound sound, bool isOwned = false, float volume = 1) : IDisposable
{
    // Two thirds of a second of music; most other sounds end before that.
    private readonly float[] ring = new float[sound.Encoded.Length > 100_000 ? 1 << 16 : 1 << 14];
    private Stream? encoded;
    private VorbisReader? reader;
    private long loopStart, loopEnd = -1;
    private long written, taken;
    private volatile bool isDecoded;
    private float gain = 1, wantedGain = 1, gainStep;

    /// <summary>The volume at the end of the last piece: the next one starts there, so that a change doesn't click.</summary>
    private float lastVolume = volume;

    public BankSound Sound { get; } = sound;

    public bool IsOwned { get; } = isOwned;

    public float Volume { get; set; } = volume;

    public bool IsPaused { get; set; }

    /// <summary>Fading out, or stopped.</summary>
    public bool IsLeaving { get; private set; }

    public bool HasBegun => Volatile.Read(ref taken) > 0;

    /// <summary>Known from its first samples on.</summary>
    public bool IsLooping => Volatile.Read(ref loopEnd) > 0;

    public bool IsOver => IsLeaving && (gain <= 0 || IsPaused) || isDecoded && Volatile.Read(ref written) == taken;

    public bool IsFull => isDecoded || Volatile.Read(ref written) - Volatile.Read(ref taken) > ring.Length - 4096;

    /// <summary>Seconds, once through; 0 for a sound that can't be read.</summary>
    public static float LengthOf(BankSound sound) => Inspect(sound, static reader => (float)reader.TotalTime.TotalSeconds);

    public static bool IsLoop(BankSound sound) => Inspect(sound, static reader => LoopEndOf(reader) > 0);

    public void FadeIn(float seconds)
    {
        gain = seconds > 0 ? 0 : 1;
        Fade(1, seconds);
    }

    public void FadeOut(float seconds)
    {
        IsLeaving = true;
        Fade(0, seconds);
    }

    /// <summary>Decodes a piece; the first call opens the file.</summary>
    public void Decode()
    {
        if (isDecoded)
            return;
        try
        {
            reader ??= Open();
            var start = (int)(written % ring.Length);
            var count = (int)Math.Min(ring.Length - (written - Volatile.Read(ref taken)), ring.Length - start);
            if (loopEnd > 0)
                count = (int)Math.Min(count, 2 * (loopEnd - reader.SamplePosition));
            var read = count > 0 ? Read(ring.AsSpan(start, count)) : 0;
            Volatile.Write(ref written, written + read);
            if (read > 0 && (loopEnd < 0 || reader.SamplePosition < loopEnd))
                return;
            // A loop that gives nothing after its jump back would jump for ever.
            if (loopEnd > 0 && (read > 0 || reader.SamplePosition != loopStart))
                reader.SeekTo(loopStart);
            else if (count > 0)
                Dispose();
        }
        catch (Exception fault) when (IsUnreadable(fault))
        {
            Log.Warning($"[SoundEngine] A sound can't be played: {fault.Message}");
            Dispose();
        }
    }

    /// <summary>Closes the file; what is decoded already can still be mixed. Never while it decodes.</summary>
    public void Dispose()
    {
        isDecoded = true;
        reader?.Dispose();
        encoded?.Dispose();
    }

    /// <summary>Adds what there is to the mix. Not yet decoded: it starts a moment later, none of it is lost.</summary>
    public void MixInto(Span<float> mix, float busFrom, float busTo)
    {
        var volumeNow = IsPaused ? 0 : Volume;
        if (IsPaused && lastVolume == 0)
            return;
        var count = (int)Math.Min(mix.Length, Volatile.Read(ref written) - taken) & ~1;
        var bus = busFrom * lastVolume;
        var busStep = (busTo * volumeNow - bus) / (mix.Length / 2);
        lastVolume = volumeNow;
        for (var i = 0; i < count; i += 2)
        {
            var at = (int)((taken + i) % ring.Length);
            var volume = gain * bus;
            mix[i] += ring[at] * volume;
            mix[i + 1] += ring[at + 1] * volume;
            bus += busStep;
            if (gainStep == 0)
                continue;
            gain += gainStep;
            if (gainStep > 0 ? gain < wantedGain : gain > wantedGain)
                continue;
            gain = wantedGain;
            gainStep = 0;
        }
        Volatile.Write(ref taken, taken + count);
    }

    /// <summary>0: it plays once.</summary>
    private static long LoopEndOf(VorbisReader reader) => long.TryParse(reader.Tags.GetTagSingle("LOOPEND"), out var end) ? end : 0;

    private static T Inspect<T>(BankSound sound, Func<VorbisReader, T> look) where T : struct
    {
        try
        {
            using var stream = sound.Encoded.Open();
            using var reader = new VorbisReader(stream, closeOnDispose: false);
            return look(reader);
        }
        catch (Exception fault) when (IsUnreadable(fault))
        {
            return default;
        }
    }

    private static bool IsUnreadable(Exception fault) =>
        fault is IOException or UnauthorizedAccessException or InvalidDataException or ArgumentException or InvalidOperationException;

    private void Fade(float to, float seconds)
    {
        wantedGain = to;
        gainStep = (to - gain) / Math.Max(1, seconds * SoundEngine.Rate);
    }

    private VorbisReader Open()
    {
        encoded = Sound.Encoded.Open();
        var opened = new VorbisReader(encoded, closeOnDispose: false);
        if (LoopEndOf(opened) is > 0 and var end)
        {
            loopEnd = Math.Min(end, opened.TotalSamples);
            long.TryParse(opened.Tags.GetTagSingle("LOOPSTART"), out loopStart);
        }
        return opened;
    }

    private int Read(Span<float> target)
    {
        if (reader!.Channels == 2)
            return reader.ReadSamples(target);
        var half = reader.ReadSamples(target[(target.Length / 2)..]);
        for (var i = 0; i < half; i++)
            target[2 * i] = target[2 * i + 1] = target[target.Length / 2 + i];
        return 2 * half;
    }
}
