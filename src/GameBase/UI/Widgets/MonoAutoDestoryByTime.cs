namespace Quorvel;

/// <summary>Destroys its object after some seconds of game time.</summary>
public sealed class MonoAutoDestoryByTime : Component
{
    /// <summary>0: never.</summary>
    [Field] private float _leftTime;

    private float passed;

    protected override void OnUpdate()
    {
        if (_leftTime == 0)
            return;
        passed += Time.Delta;
        if (_leftTime < passed)
            Object.Destroy();
    }
}
