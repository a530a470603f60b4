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

    /// <param name="bankName">The file's name, without its extension.</param>
    /// <param name="decodeBank">Makes no difference: nothing decoded is kept.</param>
    public static bool LoadBank(string bankName, bool decodeBank, out uint bankId) => SoundEngine.LoadBank(bankName, out bankId);

    public static bool UnloadBank(uint bankId) => SoundEngine.UnloadBank(bankId);

    /// <summary>0 when it is unknown.</summary>
    public static uint GetEventID(string eventName) => metaData?.EventId(eventName) ?? 0;

    public static void PostEvent(string eventName) => SoundEngine.Post(GetEventID(eventName));

    /// <summary>Its sound plays until another event stops it.</summary>
    public static bool IsEndless(string eventName) => SoundEngine.IsEndless(GetEventID(eventName));

    /// <returns>True: a state also holds for music that comes later.</returns>
    public static bool ChangeState(string groupName, string stateName)
    {
        SoundEngine.SetState(groupName, stateName);
        return true;
    }

    public static void StopAll() => SoundEngine.StopAll();

    public static void StopEffects() => SoundEngine.StopEffects();

    public static bool ContainsEvent(string eventName) => metaData?.ContainsEvent(eventName) ?? false;

    public static bool ContainsState(string stateGroup, string stateName) =>
        metaData?.GetStateGroup(stateGroup)?.Values.Exists(state => state.Name == stateName) ?? false;

    /// <summary>The folder of the audio content server that we take our banks from.</summary>
    public static string GetAurivoxPlatform() => "Android";
}
