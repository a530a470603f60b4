namespace Fablet.Engine;

/// <summary>
/// Plays sounds by the events of loaded banks. What is unknown, not loaded or without a device is silent. Main thread, except for the
/// device, which fetches the mixed sound on a thread of its own.
/// </summary>
public static class SoundEngine
{
    public const int Rate = 44100;

    private const float MusicFade = 1.5f, EffectFade = 0.15f, BusFade = 0.25f;
    private const int MostVoicesOfASound = 4;

    /// <summary>Held by whoever reads sounds and closes their files; always taken before <see cref="Mixing"/>.</summary>
    private static readonly Lock Decoding = new();

    private static readonly Lock Mixing = new();
    private static readonly List<string> Folders = [];
    private static readonly Dictionary<uint, SoundBank> Banks = [];
    private static readonly Dictionary<uint, uint> States = [];

    /// <summary>Music that was started, with the sound of its present state.</summary>
    private static readonly Dictionary<uint, uint> Playing = [];

    private static readonly List<Voice> Voices = [];
    private static readonly float[] BusGain = [1, 1];
    private static readonly bool[] IsMuted = new bool[2];
    private static readonly AutoResetEvent Hungry = new(false);

    private static ISoundDevice? device;
    private static Thread? decoder;

    static SoundEngine() => GameLoop.OnReset(Reset);

    /// <summary>What a loaded bank is called in its file.</summary>
    public static IEnumerable<string> LoadedBanks => Banks.Values.Select(static bank => bank.Name);

    /// <summary>From now on sound is mixed and goes to this device. Null: nothing is mixed.</summary>
    /// <param name="decodesAlone">False: the device's own call decodes what it needs, so that a test hears the same every time.</param>
    public static void Use(ISoundDevice? newDevice, bool decodesAlone = true)
    {
        device?.Dispose();
        device = null;
        lock (Decoding)
            lock (Mixing)
            {
                Voices.ForEach(static voice => voice.Dispose());
                Voices.Clear();
            }
        if (newDevice is null)
            return;
        if (decodesAlone && decoder is null)
        {
            decoder = new Thread(DecodeAhead) { IsBackground = true, Name = "Sound decoder" };
            decoder.Start();
        }
        newDevice.Start(decodesAlone ? Render : static samples =>
        {
            DecodeAll();
            Render(samples);
        });
        // What nobody fetches would pile up.
        if (newDevice.HasSound)
            device = newDevice;
        else
            newDevice.Dispose();
    }

    /// <summary>A folder in which banks are looked for.</summary>
    public static void AddFolder(string folder)
    {
        if (!Folders.Contains(folder))
            Folders.Add(folder);
    }

    /// <param name="fileName">Without ".bnk".</param>
    /// <param name="id">By which it is released.</param>
    public static bool LoadBank(string fileName, out uint id)
    {
        id = 0;
        foreach (var folder in Folders)
        {
            var path = Path.Combine(folder, fileName + ".bnk");
            if (!File.Exists(path))
                continue;
            try
            {
                var bank = SoundBank.Read(path);
                id = bank.Id;
                Banks[id] = bank;
                return true;
            }
            catch (Exception fault) when (fault is IOException or InvalidDataException or UnauthorizedAccessException)
            {
                Log.Error($"[SoundEngine] {path} can't be read: {fault.Message}");
                return false;
            }
        }
        return false;
    }

    /// <summary>What plays from the bank ends.</summary>
    public static bool UnloadBank(uint id)
    {
        if (!Banks.Remove(id, out var bank))
            return false;
        foreach (var music in bank.Musics)
            Playing.Remove(music.Id);
        lock (Mixing)
            foreach (var voice in Voices)
                if (bank.Sounds.Contains(voice.Sound))
                    voice.FadeOut(EffectFade);
        return true;
    }

    /// <param name="eventId">0 or unknown: nothing happens.</param>
    public static void Post(uint eventId)
    {
        foreach (var bank in Banks.Values)
            foreach (var found in bank.Events)
                if (found.Id == eventId)
                    Run(found);
    }

    /// <summary>The event starts a sound that plays until another event stops it, such as rain.</summary>
    public static bool IsEndless(uint eventId) => Banks.Values.SelectMany(static bank => bank.Events)
        .Any(found => found.Id == eventId && found.Action == SoundAction.Play && FindSound(found.Target) is { } sound && Voice.IsLoop(sound));

    /// <summary>Chooses the tune of all music that listens to the group, now and when it starts later.</summary>
    public static void SetState(string group, string state)
    {
        var groupId = SoundBank.IdOf(group);
        States[groupId] = SoundBank.IdOf(state);
        foreach (var bank in Banks.Values)
            foreach (var music in bank.Musics)
                if (music.StateGroup == groupId && Playing.ContainsKey(music.Id))
                    Retune(music);
    }

    public static void StopAll()
    {
        Playing.Clear();
        lock (Mixing)
            foreach (var voice in Voices)
                voice.FadeOut(EffectFade);
    }

    /// <summary>Music goes on, and so does what somebody holds.</summary>
    public static void StopEffects()
    {
        lock (Mixing)
            foreach (var voice in Voices)
                if (voice.Sound.Bus == SoundBus.Effects && !voice.IsOwned)
                    voice.FadeOut(EffectFade);
    }

    /// <summary>A voice of its own for whoever controls it further. Null: the sound is unknown, or nobody would hear it.</summary>
    internal static Voice? Play(uint soundId, float volume)
    {
        if (device is null || FindSound(soundId) is not { } sound)
            return null;
        var voice = new Voice(sound, isOwned: true, volume);
        lock (Mixing)
            Voices.Add(voice);
        Hungry.Set();
        return voice;
    }

    /// <summary>Lets a voice from <see cref="Play"/> fade away.</summary>
    internal static void End(Voice voice)
    {
        lock (Mixing)
            voice.FadeOut(EffectFade);
    }

    /// <summary>Seconds; 0 for an unknown sound.</summary>
    internal static float LengthOf(uint soundId) => FindSound(soundId) is { } sound ? Voice.LengthOf(sound) : 0;

    internal static void SetPaused(bool paused) => device?.SetPaused(paused);

    private static void Reset()
    {
        Use(null);
        Folders.Clear();
        Banks.Clear();
        States.Clear();
        Playing.Clear();
        Array.Clear(IsMuted);
        Array.Fill(BusGain, 1);
    }

    private static void Run(BankEvent found)
    {
        switch (found.Action)
        {
            case SoundAction.Mute or SoundAction.Unmute:
                if (found.Target < IsMuted.Length)
                    IsMuted[found.Target] = found.Action == SoundAction.Mute;
                break;
            case SoundAction.Play when FindMusic(found.Target) is { } music:
                if (Playing.TryAdd(music.Id, 0))
                    Retune(music);
                break;
            case SoundAction.Play:
                Start(found.Target);
                break;
            case SoundAction.Stop when Playing.Remove(found.Target, out var tune):
                Stop(tune);
                break;
            case SoundAction.Stop:
                Stop(found.Target);
                break;
        }
    }

    private static void Retune(BankMusic music)
    {
        var tune = music.Tunes.GetValueOrDefault(States.GetValueOrDefault(music.StateGroup));
        if (Playing[music.Id] == tune)
            return;
        Stop(Playing[music.Id]);
        Playing[music.Id] = tune;
        Start(tune);
    }

    private static void Start(uint soundId)
    {
        if (device is null || soundId == 0 || FindSound(soundId) is not { } sound)
            return;
        lock (Mixing)
        {
            var same = Voices.FindAll(voice => voice.Sound.Id == soundId && !voice.IsOwned && !voice.IsLeaving && !voice.IsOver);
            // Music and rain that already play go on; a sound tapped in quick succession doesn't pile up.
            if (same.Count > 0 && (sound.Bus == SoundBus.Music || same[0].IsLooping))
                return;
            // Two that begin together, such as those of two gifts, would be one that is too loud.
            if (same.Exists(static voice => !voice.HasBegun))
                return;
            if (same.Count >= MostVoicesOfASound)
                same[0].FadeOut(EffectFade);
            var voice = new Voice(sound);
            if (sound.Bus == SoundBus.Music)
                voice.FadeIn(MusicFade);
            Voices.Add(voice);
        }
        Hungry.Set();
    }

    private static void Stop(uint soundId)
    {
        lock (Mixing)
            foreach (var voice in Voices)
                if (voice.Sound.Id == soundId && !voice.IsOwned && !voice.IsLeaving)
                    voice.FadeOut(voice.Sound.Bus == SoundBus.Music ? MusicFade : EffectFade);
    }

    private static BankSound? FindSound(uint id)
    {
        foreach (var bank in Banks.Values)
            foreach (var sound in bank.Sounds)
                if (sound.Id == id)
                    return sound;
        return null;
    }

    private static BankMusic? FindMusic(uint id)
    {
        foreach (var bank in Banks.Values)
            foreach (var music in bank.Musics)
                if (music.Id == id)
                    return music;
        return null;
    }

    private static void Render(Span<float> samples)
    {
        samples.Clear();
        lock (Mixing)
        {
            Span<float> from = [BusGain[0], BusGain[1]];
            var step = samples.Length / 2f / Rate / BusFade;
            for (var bus = 0; bus < BusGain.Length; bus++)
                BusGain[bus] = Math.Clamp(BusGain[bus] + (IsMuted[bus] ? -step : step), 0, 1);
            foreach (var voice in Voices)
                voice.MixInto(samples, from[(int)voice.Sound.Bus], BusGain[(int)voice.Sound.Bus]);
        }
        foreach (ref var sample in samples)
            sample = Math.Clamp(sample, -1, 1);
        Hungry.Set();
    }

    private static void DecodeAhead()
    {
        while (true)
        {
            Hungry.WaitOne();
            DecodeAll();
        }
    }

    private static void DecodeAll()
    {
        lock (Decoding)
        {
            List<Voice> voices, over;
            lock (Mixing)
            {
                over = Voices.FindAll(static voice => voice.IsOver);
                Voices.RemoveAll(over.Contains);
                voices = [.. Voices];
            }
            over.ForEach(static voice => voice.Dispose());
            // All get their first piece before any is filled up.
            for (var isFull = false; !isFull;)
            {
                isFull = true;
                foreach (var voice in voices)
                    if (!voice.IsFull)
                    {
                        voice.Decode();
                        isFull = false;
                    }
            }
        }
    }
}
