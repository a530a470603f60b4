namespace Quorvel.RedpointSystem;

/// <summary>What may change the count of a badge.</summary>
public enum RedpointEventType
{
    CollectMail = 5,
}
