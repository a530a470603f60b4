namespace Quorvel.Loading;

/// <summary>The steps of the start-up, in their order. The loading screen shows how far they are.</summary>
public enum ELoadingStatus
{
    None = -1,
    Begin,
    LoadLocalAsset,
    FetchServerBaseInfo,
    WaitForSDK,
    SyncUserData,
    FetchPlayerBaseInfo,
    FetchStoryDetails,
    FetchResourceManifest,
    CheckBaseAssetManifest,
    CheckPeripheralAssetManifest,
    CheckCardAssetManifest,
    CheckAurivoxAudioManifest,
    CleanAssetCache,
    DownloadAssets,
    LoadConfig,
    InitIAP,
    InitTaskSystem,
    PreLoad,
    WaitPopClose,
    End,
}
