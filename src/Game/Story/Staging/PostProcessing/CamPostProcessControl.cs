namespace Quorvel.PostProcessing;

/// <summary>A volume has come, gone or changed its layer: cameras follow in the same frame.</summary>
public sealed class CamPostProcessForceUpdateEvent : TamberGameEvent;

/// <summary>Gives the camera beside it the effects of the volumes that it sees, and takes them away as soon as there are none.</summary>
public sealed class CamPostProcessControl : Component
{
    private readonly List<CameraEffect> effects = [];
    private List<PostProcessVolume> applied = [], volumes = [];

    protected override void OnEnable() => this.Listen<CamPostProcessForceUpdateEvent>(OnForceUpdate);

    protected override void OnDisable() => Apply([]);

    protected override void OnLateUpdate() => Refresh();

    private void OnForceUpdate(CamPostProcessForceUpdateEvent _) => Refresh();

    private void Refresh()
    {
        volumes.Clear();
        if (Get<Camera>() is { } camera)
            PostProcessVolume.Collect(camera.LayerMask, volumes);
        if (!volumes.SequenceEqual(applied))
            Apply(volumes);
    }

    private void Apply(List<PostProcessVolume> wanted)
    {
        if (Get<Camera>() is not { } camera)
            return;
        effects.ForEach(camera.RemoveEffect);
        effects.Clear();
        effects.AddRange(wanted.SelectMany(static volume => volume.Settings).Select(static setting => setting.Effect));
        effects.ForEach(camera.AddEffect);
        applied = [.. wanted];
    }
}
