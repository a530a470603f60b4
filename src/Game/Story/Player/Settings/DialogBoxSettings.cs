namespace Quorvel;

/// <summary>Timings of the dialogue boxes. Seconds.</summary>
public sealed class DialogBoxSettings : TuningAsset<DialogBoxSettings>
{
    [Field("enlargeCurve")] public Curve? EnlargeCurve;
    [Field("enlargeSpeed")] public float EnlargeSpeed;
    [Field("enlargeBounceOffset")] public float EnlargeBounceOffset;
    [Field("enlargeBounceDuration")] public float EnlargeBounceDuration;

    /// <summary>Before the box of a narrator opens.</summary>
    [Field("narratorDelayUIDuration")] public float NarratorDelayUIDuration;

    /// <summary>Before the box of a speaker opens, who is still coming in.</summary>
    [Field("nonNarratorDelayUIDuration")] public float NonNarratorDelayUIDuration;

    [Field("afterZoomDelayUIDuration")] public float AfterZoomDelayUIDuration;
    [Field("autoPlayDelay")] public float AutoPlayDelay;
    [Field("talkingPositionSettings")] public List<TalkingPositionSetting> TalkingPositionSettings = [];
}

public sealed class TalkingPositionSetting
{
    [Field] public string Position = "";
    [Field] public float Offset;
}
