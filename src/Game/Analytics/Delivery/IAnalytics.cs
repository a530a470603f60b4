namespace Quorvel.Analytics;

/// <summary>A service that may want what the game reports. What it doesn't support it lets pass.</summary>
public interface IAnalytics
{
    bool IsSupported();

    bool IsUserIdSupported();

    bool IsEventSupported(EEvent eventKey);

    bool IsPropertySupported(EProperty property);

    void SetUserId(string userId);

    void UpdateUserProfile(EProperty propertyName, object? propertyValue);

    void UpdateUserProfiles(Dictionary<EProperty, object?> properties);

    void TrackEvent(EEvent eventKey);

    void TrackEvent(EEvent eventKey, EField paramName, object? paramValue);

    /// <param name="specialParam">Known to one service only.</param>
    void TrackEvent(EEvent eventKey, EField paramName, object? paramValue, object? specialParam);

    void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters);

    void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters, object? specialParam);
}

public sealed class NotSupportException : Exception
{
    public NotSupportException() { }

    public NotSupportException(string message) : base(message) { }
}
