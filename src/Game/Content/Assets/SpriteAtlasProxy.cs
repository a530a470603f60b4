namespace Quorvel.Assets;

/// <summary>In which size atlases are loaded.</summary>
public static class SpriteAtlasProxy
{
    public static string UIAtlasSuffix => "1.0";

    /// <summary>Devices that can't show the large ones have theirs.</summary>
    public static string CharAtlasSuffix => DeviceUtil.SupportsTextureSize4096 && DeviceUtil.SupportsETC2RGBA8 ? "1.0" : "0.5";
}
