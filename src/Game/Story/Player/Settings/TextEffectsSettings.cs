namespace Quorvel;

/// <summary>How dialogue appears letter by letter, and how emphasised words move.</summary>
public sealed class TextEffectsSettings : TuningAsset<TextEffectsSettings>
{
    /// <summary>Letters a second.</summary>
    [Field("typeWriterSpeed")] public float TypeWriterSpeed;

    /// <summary>The part of the typing time in which taps do nothing yet.</summary>
    [Field("typeWriterLockFraction")] public float TypeWriterLockFraction;

    [Field] private TextEffectData[] textEffectDataList = [];
    [Field("computerSearchTypeWriterSpeed")] public float ComputerSearchTypeWriterSpeed;

    public TextEffectData? GetTextEffectData(TextEffectKind type) => Array.Find(textEffectDataList, data => data.Type == type);

    /// <summary>As it is tuned; as the engine has it when nobody tuned it.</summary>
    public TextEffect GetTextEffect(TextEffectKind type) => RefreshTextEffectData(type, new TextEffect(type));

    /// <summary>The effect with this type's kind and tuning. What isn't tuned stays as it is.</summary>
    public TextEffect RefreshTextEffectData(TextEffectKind type, TextEffect effect) => GetTextEffectData(type) is not { } data ? effect with { Kind = type } : effect with
    {
        Kind = type,
        DurationInSeconds = data.DurationInSeconds,
        Amplitude = data.Amplitude,
        CharacterDurationRatio = data.CharacterDurationRatio,
        CharactersPerDuration = data.CharactersPerDuration,
        Gradient = data.Gradient,
        Mix = data.Mix,
        AutoPlay = data.AutoPlay,
        Repeat = data.Repeat,
        ForWords = data.ForWords,
    };
}

public sealed class TextEffectData
{
    [Field] public TextEffectKind Type;
    [Field] public float DurationInSeconds = 0.5f;
    [Field] public float Amplitude = 1;
    [Field] public float CharacterDurationRatio;
    [Field] public int CharactersPerDuration;
    [Field] public Color[] Gradient = [];
    [Field] public TextEffectMix Mix;
    [Field] public bool AutoPlay = true;
    [Field] public bool Repeat;
    [Field] public string ForWords = "";
}
