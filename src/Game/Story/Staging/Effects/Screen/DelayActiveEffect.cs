/// <summary>A part of an effect that comes later than the rest.</summary>
public sealed class DelayActiveEffect : Component
{
    [Field] private SceneObject _Effect = null!;

    /// <summary>Seconds.</summary>
    [Field] private float _delayTime;

    protected override void OnCreate() => _Effect.SetActive(false);

    protected override void OnStart() => CallLater(_delayTime, () => _Effect.SetActive(true));
}
