using System.Text;

namespace Fablet.Engine;

public enum SoundBus : byte
{
    Music,
    Effects,
}

public enum SoundAction : byte
{
    Play,
    Stop,
    Mute,
    Unmute,
}

/// <param name="Encoded">With the tags LOOPSTART and LOOPEND it plays on and on.</param>
public sealed record BankSound(uint Id, SoundBus Bus, EncodedSound Encoded);

/// <summary>One piece of music whose tune is chosen by a state; a state without a tune is silence.</summary>
/// <param name="Tunes">Sounds by state.</param>
public sealed record BankMusic(uint Id, uint StateGroup, IReadOnlyDictionary<uint, uint> Tunes);

/// <param name="Target">A sound or a music, or a <see cref="SoundBus"/> that is muted.</param>
public sealed record BankEvent(uint Id, SoundAction Action, uint Target);

/// <summary>A file of sounds and of the events that play them. Events may name sounds of other banks.</summary>
public sealed record SoundBank(string Name, IReadOnlyList<BankSound> Sounds, IReadOnlyList<BankMusic> Musics, IReadOnlyList<BankEvent> Events)
{
    /// <summary>"FSB1"</summary>
    private const uint Magic = 0x31425346;

    /// <summary>Bytes. What is longer stays in the file until it plays: all music, but no click, which must be heard at once.</summary>
    private const int LongestHeldSound = 100_000;

    public uint Id { get; } = IdOf(Name);

    /// <summary>The number that stands for a name everywhere in the sound engine; never 0, and capitals don't count.</summary>
    public static uint IdOf(string name)
    {
        var hash = 2166136261u;
        foreach (var letter in Encoding.UTF8.GetBytes(name.ToLowerInvariant()))
            hash = (hash ^ letter) * 16777619;
        return hash == 0 ? 1 : hash;
    }

    public byte[] ToBytes()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Magic);
        writer.Write(Name);
        writer.Write(Events.Count);
        foreach (var item in Events)
        {
            writer.Write(item.Id);
            writer.Write((byte)item.Action);
            writer.Write(item.Target);
        }
        writer.Write(Musics.Count);
        foreach (var music in Musics)
        {
            writer.Write(music.Id);
            writer.Write(music.StateGroup);
            writer.Write(music.Tunes.Count);
            foreach (var (state, sound) in music.Tunes)
            {
                writer.Write(state);
                writer.Write(sound);
            }
        }
        writer.Write(Sounds.Count);
        foreach (var sound in Sounds)
        {
            writer.Write(sound.Id);
            writer.Write((byte)sound.Bus);
            writer.Write(sound.Encoded.Length);
            using var encoded = sound.Encoded.Open();
            encoded.CopyTo(stream);
        }
        return stream.ToArray();
    }

    /// <exception cref="InvalidDataException">It is no bank.</exception>
    /// <exception cref="EndOfStreamException">It is cut off.</exception>
    public static SoundBank Read(byte[] bytes) => Read(new MemoryStream(bytes), path: null);

    /// <summary>Long sounds are left in the file: one that can't be read any more when it plays is silent.</summary>
    /// <exception cref="IOException">The file can't be read, or is cut off.</exception>
    /// <exception cref="UnauthorizedAccessException">The file may not be read.</exception>
    /// <exception cref="InvalidDataException">It is no bank.</exception>
    public static SoundBank Read(string path) => Read(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete), path);

    /// <param name="path">Null: everything is held in memory.</param>
    private static SoundBank Read(Stream stream, string? path)
    {
        using var reader = new BinaryReader(stream);
        var end = stream.Length;
        if (reader.ReadUInt32() != Magic)
            throw new InvalidDataException("It is no sound bank.");
        var name = ReadName();
        var events = new BankEvent[Count()];
        for (var i = 0; i < events.Length; i++)
            events[i] = new BankEvent(reader.ReadUInt32(), (SoundAction)reader.ReadByte(), reader.ReadUInt32());
        var musics = new BankMusic[Count()];
        for (var i = 0; i < musics.Length; i++)
        {
            var (id, group, tunes) = (reader.ReadUInt32(), reader.ReadUInt32(), new Dictionary<uint, uint>());
            for (var left = Count(); left > 0; left--)
                tunes[reader.ReadUInt32()] = reader.ReadUInt32();
            musics[i] = new BankMusic(id, group, tunes);
        }
        var sounds = new BankSound[Count()];
        for (var i = 0; i < sounds.Length; i++)
        {
            var (id, bus, length) = (reader.ReadUInt32(), (SoundBus)reader.ReadByte(), Count());
            if (path is null || length <= LongestHeldSound)
                sounds[i] = new BankSound(id, bus, reader.ReadBytes(length));
            else
            {
                sounds[i] = new BankSound(id, bus, new EncodedSound(path, stream.Position, length));
                stream.Position += length;
            }
        }
        return new SoundBank(name, sounds, musics, events);

        string ReadName()
        {
            try
            {
                return reader.ReadString();
            }
            catch (FormatException fault)
            {
                throw new InvalidDataException("It is no sound bank.", fault);
            }
        }

        // Everything counted takes a byte at least.
        int Count() => reader.ReadInt32() is var count && count >= 0 && count <= end - stream.Position
            ? count
            : throw new EndOfStreamException("It is cut off.");
    }
}
