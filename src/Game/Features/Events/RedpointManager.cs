namespace Quorvel.RedpointSystem;

/// <summary>What may change a red dot.</summary>
public enum RedpointEventType
{
    CollectMail = 5,
}

/// <summary>The red dots that call for attention. There are none yet.</summary>
public sealed class RedpointManager : SimpleSingleton<RedpointManager>
{
    public void TriggerRedpoint(RedpointEventType kind) { }
}
