namespace Quorvel;

/// <summary>How far from the middle speakers stand, as part of half the visible width.</summary>
public sealed class ShotSizeSettings : TuningAsset<ShotSizeSettings>
{
    [Field("modelZoomCloseStandingPosCoefficient")] public float ModelZoomCloseStandingPosCoefficient;
    [Field("modelZoomHalfStandingPosCoefficient")] public float ModelZoomHalfStandingPosCoefficient;

    /// <summary>The only value of the three that counts, at every shot size.</summary>
    [Field("modelZoomFullStandingPosCoefficient")] public float ModelZoomFullStandingPosCoefficient;
}
