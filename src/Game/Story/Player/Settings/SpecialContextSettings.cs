using System.Numerics;

namespace Quorvel;

/// <summary>The way into telephones, letters and broadcasts. Seconds and units.</summary>
public sealed class SpecialContextSettings : TuningAsset<SpecialContextSettings>
{
    /// <summary>Before the camera returns to the middle, when it stands aside.</summary>
    [Field("centralizeCamDelay")] public float CentralizeCamDelay;

    /// <summary>Before the presentation changes.</summary>
    [Field("transitionDelay")] public float TransitionDelay;

    /// <summary>Before letters and articles open.</summary>
    [Field("openDelay")] public float OpenDelay;

    [Field] private List<TVCharPositionSetting> tvCharPositionSettingList = [];

    public TVCharPositionSetting? GetTVCharPosition(TVCharPosition type) => tvCharPositionSettingList.Find(setting => setting.Type == type);
}

public sealed class TVCharPositionSetting
{
    [Field] public TVCharPosition Type;
    [Field] public Vector3 Position;
}
