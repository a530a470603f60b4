/*
 * Carries sound from a render delegate to the default playback device through an SDL stream. Start
 * opens the stream and SDL then calls Feed whenever it wants samples, on a thread other than the
 * caller's; Feed finds its object through a handle, lets the delegate fill the buffer and passes
 * that on. A stream that couldn't be opened stays null, which is how HasSound and the other
 * methods know that there is nothing to do. Dispose ends the callbacks before it frees the handle.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Fablet.Engine;

/// <summary>The machine's loudspeakers.</summary>
internal sealed unsafe class SpeakerDevice : ISoundDevice
{
    private SDL_AudioStream* stream;
    /// <summary>
    /// Gives the unmanaged callback a way back to this object and keeps it from being collected
    /// meanwhile.
    /// </summary>
    private GCHandle self;
    private RenderSound render = static samples => samples.Clear();
    private float[] buffer = new float[8192];

    public bool HasSound => stream != null;

    public void Start(RenderSound render)
    {
        // Set before the stream opens, because the callback reads it.
        this.render = render;
        if (!MayHaveSound())
            return;
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            Log.Info($"[SpeakerDevice] There is no sound on this machine: {SDL_GetError()}");
            return;
        }
        self = GCHandle.Alloc(this);
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = SoundEngine.Rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(self));
        // SDL opens the device paused, so nothing is fetched until the stream is resumed.
        if (stream == null)
            Log.Info($"[SpeakerDevice] There is no sound on this machine: {SDL_GetError()}");
        else
            SDL_ResumeAudioStreamDevice(stream);
    }

    public void SetPaused(bool paused)
    {
        if (stream == null)
            return;
        if (paused)
            SDL_PauseAudioStreamDevice(stream);
        else
            SDL_ResumeAudioStreamDevice(stream);
    }

    public void Dispose()
    {
        // Waits for a callback on its way.
        if (stream != null)
            SDL_DestroyAudioStream(stream);
        stream = null;
        // Only after the stream is gone, as Feed looks the handle up.
        if (self.IsAllocated)
            self.Free();
    }

    /// <summary>On a Linux machine without any sound, looking for it would only fill the terminal with the sound library's complaints.</summary>
    private static bool MayHaveSound()
    {
        if (!OperatingSystem.IsLinux() || Directory.Exists("/proc/asound"))
            return true;
        // A sound server can be reached by a variable or a socket even where no sound card is
        // listed.
        foreach (var name in (ReadOnlySpan<string>)["SDL_AUDIO_DRIVER", "PULSE_SERVER", "PIPEWIRE_REMOTE"])
            if (Environment.GetEnvironmentVariable(name) is { Length: > 0 })
                return true;
        var session = Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "";
        return File.Exists(Path.Combine(session, "pulse/native")) || File.Exists(Path.Combine(session, "pipewire-0"));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Feed(nint owner, SDL_AudioStream* stream, int wanted, int total)
    {
        if (wanted <= 0 || GCHandle.FromIntPtr(owner).Target is not SpeakerDevice device)
            return;
        // SDL counts bytes: 4096 wanted are 1024 floats, or 512 samples for each of the two
        // channels.
        var count = wanted / sizeof(float);
        if (device.buffer.Length < count)
            device.buffer = new float[count];
        // An exception must not leave a method called from unmanaged code, or the process ends;
        // silence goes out instead.
        try { device.render(device.buffer.AsSpan(0, count)); }
        catch (Exception fault)
        {
            Log.Exception(fault);
            device.buffer.AsSpan(0, count).Clear();
        }
        fixed (float* samples = device.buffer)
            SDL_PutAudioStreamData(stream, (nint)samples, count * sizeof(float));
    }
}
