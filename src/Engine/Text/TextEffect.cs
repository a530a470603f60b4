namespace Fablet.Engine;

public enum TextEffectKind : byte
{
    Waves,
    Grow,
    Unfold,
    UnfoldAndWaves,
    Sketch,
    Bounce,
}

/// <summary>How an effect's colours change those of its letters.</summary>
public enum TextEffectMix : byte { Multiply, Add }

/// <summary>Moves the letters of some words, one after the other.</summary>
public sealed record TextEffect(TextEffectKind Kind)
{
    private const float StepsPerSecond = 9;

    private static readonly Dictionary<string, TextEffect> Names = new(StringComparer.OrdinalIgnoreCase)
    {
        ["attention"] = new(TextEffectKind.Waves) { DurationInSeconds = 1.6f, CharacterDurationRatio = 0.4f, Repeat = true },
        ["jitter"] = new(TextEffectKind.Sketch) { Repeat = true },
    };

    /// <summary>For all letters, or for as many as <see cref="CharactersPerDuration"/> says.</summary>
    public float DurationInSeconds { get; init; } = 1;

    public float Amplitude { get; init; } = 1;

    /// <summary>The part of the time in which one letter moves; 0: half.</summary>
    public float CharacterDurationRatio { get; init; }

    /// <summary>0: the duration holds for words of any length.</summary>
    public int CharactersPerDuration { get; init; }

    public bool Repeat { get; init; }

    /// <summary>What a letter goes through while it moves, evenly apart. Empty: it keeps its colour.</summary>
    public IReadOnlyList<Color> Gradient { get; init; } = [];

    public TextEffectMix Mix { get; init; }

    /// <summary>False: moves only the letters that a text's own tags give it.</summary>
    public bool AutoPlay { get; init; } = true;

    /// <summary>Moves each place where one of these stands, separated by tabs; empty: the whole text. Tags have their own words.</summary>
    public string ForWords { get; init; } = "";

    /// <summary>Gives the name in effect tags its effect.</summary>
    public static void Define(string name, TextEffect effect) => Names[name] = effect;

    /// <summary>The names that effect tags can have.</summary>
    public static IEnumerable<string> Known => Names.Keys;

    public static TextEffect? Find(string name) => Names.GetValueOrDefault(name);

    internal bool IsOver(float time, int count) => !Repeat && time >= SecondsFor(count);

    internal LetterPose PoseOf(float time, int letter, int count)
    {
        if (IsOver(time, count))
            return LetterPose.Rest;
        if (Kind == TextEffectKind.Sketch)
            return Scribble((int)(time * StepsPerSecond), letter);

        var part = PartOf(time, letter, count);
        var rise = -0.16f * Amplitude * MathF.Pow(MathF.Sin(part * MathF.PI), 2);
        return Kind switch
        {
            TextEffectKind.Waves => LetterPose.Rest with { Y = rise },
            TextEffectKind.Grow => LetterPose.Rest with { Width = part, Height = part },
            TextEffectKind.Unfold => LetterPose.Rest with { Width = part },
            TextEffectKind.UnfoldAndWaves => LetterPose.Rest with { Width = Math.Min(1, 2 * part), Y = rise },
            _ => LetterPose.Rest with { Y = -0.3f * Amplitude * MathF.Abs(MathF.Sin(2 * part * MathF.PI)) * (1 - part) },
        };
    }

    internal Color ColorOf(Color own, float time, int letter, int count)
    {
        if (Gradient.Count == 0 || IsOver(time, count))
            return own;
        var place = PartOf(time, letter, count) * (Gradient.Count - 1);
        var color = Color.Lerp(Gradient[(int)place], Gradient[Math.Min((int)place + 1, Gradient.Count - 1)], place % 1);
        return Mix == TextEffectMix.Multiply ? own * color : new Color(own.R + color.R, own.G + color.G, own.B + color.B, own.A);
    }

    /// <summary>How far the letter has moved, 0…1.</summary>
    private float PartOf(float time, int letter, int count)
    {
        var total = SecondsFor(count);
        var own = total * (CharacterDurationRatio > 0 ? Math.Min(1, CharacterDurationRatio) : 0.5f);
        var start = count > 1 ? (total - own) * letter / (count - 1) : 0;
        return Math.Clamp((time % total - start) / own, 0, 1);
    }

    private float SecondsFor(int count) =>
        Math.Max(0.01f, DurationInSeconds) * (CharactersPerDuration > 0 ? Math.Max(1, (float)count / CharactersPerDuration) : 1);

    /// <summary>Stands a little askew, and otherwise with each step, as if drawn anew by hand.</summary>
    private LetterPose Scribble(int step, int letter)
    {
        var noise = (uint)(step * 7919 + letter * 104729 + 17) * 2654435761u;
        return new LetterPose(Part(noise >> 8) * 0.03f, Part(noise >> 16) * 0.045f, 1, 1, Part(noise >> 24) * 5);

        float Part(uint bits) => ((bits & 0xFF) / 127.5f - 1) * Amplitude;
    }
}

/// <param name="X">With y down, in text sizes.</param>
/// <param name="Angle">Degrees, clockwise.</param>
internal readonly record struct LetterPose(float X, float Y, float Width, float Height, float Angle)
{
    public static readonly LetterPose Rest = new(0, 0, 1, 1, 0);
}
