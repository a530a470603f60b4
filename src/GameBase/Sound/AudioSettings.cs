namespace Quorvel;

/// <summary>Fades between pieces of music and under sounds. Seconds.</summary>
public sealed class AudioSettings : TuningAsset<AudioSettings>
{
    [Field("fadeInGeneralBGMDuration")] public float FadeInGeneralBGMDuration;
    [Field("fadeOutGeneralBGMDuration")] public float FadeOutGeneralBGMDuration;
    [Field("fadeInStoryBGMDuration")] public float FadeInStoryBGMDuration;
    [Field("fadeOutStoryBGMDuration")] public float FadeOutStoryBGMDuration;
    [Field("fadeInStoryBGMOnSFXExitDuration")] public float FadeInStoryBGMOnSFXExitDuration;
    [Field("fadeOutStoryBGMOnSFXEnterDuration")] public float FadeOutStoryBGMOnSFXEnterDuration;
    [Field("fadeOutStoryBGMDuringSFXPercentage")] public float FadeOutStoryBGMDuringSFXPercentage;
    [Field("fadeInSFXDuration")] public float FadeInSFXDuration;
    [Field("fadeOutSFXDuration")] public float FadeOutSFXDuration;
}
