namespace Quorvel.Assets;

/// <summary>In which size atlases are loaded, and which one a tag means.</summary>
public static class SpriteAtlasProxy
{
    public static string UIAtlasSuffix => "1.0";

    /// <summary>Devices that can't show the large ones have theirs.</summary>
    public static string CharAtlasSuffix => DeviceUtil.SupportsTextureSize4096 && DeviceUtil.SupportsETC2RGBA8 ? "1.0" : "0.5";

    /// <summary>Calls back with the atlas of a tag such as "UI#Common" or "Char#S001_Main"; with null when there is none.</summary>
    public static void AtlasRequested(string tag, Action<SpriteAtlas?> callback)
    {
        callback(tag.Split('#') switch
        {
            ["UI", var name] => LoadUIAtlas(name),
            ["Char", var name] => LoadCharAtlas(name),
            ["Mini", var name] => LoadMiniGameAtlas(name),
            [_, _] => Refuse(" - SpriteAtlas's tag is NOT recognizable!"),
            _ => Refuse(" - SpriteAtlas's tag is NOT valid! [AtlasType#AtlasName]"),
        });

        SpriteAtlas? Refuse(string fault)
        {
            LogUtil.Error(tag + fault);
            return null;
        }
    }

    public static SpriteAtlas? LoadUIAtlas(string name) => ResourcesWrapper.LoadUIAtlas(name);

    /// <param name="name">Begins with the code of the story, as "S001_Main".</param>
    public static SpriteAtlas? LoadCharAtlas(string name) => ResourcesWrapper.LoadCharAtlas(CodeOf(name), name);

    /// <param name="name">Begins with the code of the story.</param>
    public static SpriteAtlas? LoadMiniGameAtlas(string name) => ResourcesWrapper.LoadMiniGameAtlas(CodeOf(name), name);

    public static void LogDeviceInfo() { }

    private static string CodeOf(string name) => name.Split('_')[0];
}
