namespace Quorvel.Aurivox;

/// <summary>Sound events by their names. Unknown ones are silent.</summary>
public static class AurivoxHelper
{
    private static AurivoxMetaData? metaData;

    public static void Init() => metaData ??= ResourcesAsset.Load<AurivoxMetaData>("Aurivox/AurivoxMetaData");

    /// <summary>New content may bring new sounds.</summary>
    public static void Reload()
    {
        metaData = null;
        Init();
    }

    /// <summary>0 when it is unknown.</summary>
    public static uint GetEventID(string eventName) => metaData?.EventId(eventName) ?? 0;

    public static void PostEvent(string eventName) => SoundEngine.Post(GetEventID(eventName));

    public static bool ContainsEvent(string eventName) => metaData?.ContainsEvent(eventName) ?? false;

    public static bool ContainsState(string stateGroup, string stateName) =>
        metaData?.GetStateGroup(stateGroup)?.Values.Exists(state => state.Name == stateName) ?? false;

    /// <summary>The folder of the audio content server that we take our banks from.</summary>
    public static string GetAurivoxPlatform() => "Android";
}
