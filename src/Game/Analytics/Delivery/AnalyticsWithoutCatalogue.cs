namespace Quorvel.Analytics;

/// <summary>A service with events of its own: those of the catalogue pass it by.</summary>
/// <param name="supports">What the service says when it is asked whether it takes such an event.</param>
public abstract class AnalyticsWithoutCatalogue(bool supports) : IAnalytics
{
    public bool IsSupported() => true;

    public bool IsUserIdSupported() => supports;

    public bool IsEventSupported(EEvent eventKey) => supports;

    public bool IsPropertySupported(EProperty property) => supports;

    public void SetUserId(string userId) { }

    public void UpdateUserProfile(EProperty propertyName, object? propertyValue) { }

    public void UpdateUserProfiles(Dictionary<EProperty, object?> properties) { }

    public void TrackEvent(EEvent eventKey) { }

    public void TrackEvent(EEvent eventKey, EField paramName, object? paramValue) { }

    public void TrackEvent(EEvent eventKey, EField paramName, object? paramValue, object? specialParam) { }

    public void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters) { }

    public void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters, object? specialParam) { }
}
