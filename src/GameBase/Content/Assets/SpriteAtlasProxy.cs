namespace Quorvel.Assets;

/// <summary>In which size atlases are loaded, and which one a tag means: views name the sprites of atlases by tags such as "UI#UserIcon".</summary>
public static class SpriteAtlasProxy
{
    public static string UIAtlasSuffix => "1.0";

    /// <summary>Devices that can't show the large atlases get smaller ones.</summary>
    public static string CharAtlasSuffix => DeviceUtil.SupportsTextureSize4096 && DeviceUtil.SupportsETC2RGBA8 ? "1.0" : "0.5";

    /// <summary>From now on views get their atlases.</summary>
    public static void RegisterProxy()
    {
        SpriteAtlas.Requested -= AtlasRequested;
        SpriteAtlas.Requested += AtlasRequested;
        SpriteAtlas.Registered -= AtlasRegistered;
        SpriteAtlas.Registered += AtlasRegistered;
    }

    /// <summary>An atlas that views asked for has come. Nobody waits for it.</summary>
    public static void AtlasRegistered(SpriteAtlas atlas) { }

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

    /// <summary>Where the atlas of a tag lies. Null for what is no tag.</summary>
    public static string? PathOf(string tag) => tag.Split('#') switch
    {
        ["UI", var name] => ResourcesRoute.UIAtlas(name),
        ["Char", var name] => ResourcesRoute.CharAtlas(CodeOf(name), name, "TA"),
        ["Mini", var name] => ResourcesRoute.MiniGameAtlas(CodeOf(name), name),
        _ => null,
    };

    public static SpriteAtlas? LoadUIAtlas(string name) => ResourcesWrapper.LoadUIAtlas(name);

    /// <param name="name">Begins with the code of the story, as "S001_Main".</param>
    public static SpriteAtlas? LoadCharAtlas(string name) => ResourcesWrapper.LoadCharAtlas(CodeOf(name), name);

    /// <param name="name">Begins with the code of the story.</param>
    public static SpriteAtlas? LoadMiniGameAtlas(string name) => ResourcesWrapper.LoadMiniGameAtlas(CodeOf(name), name);

    public static void LogDeviceInfo() { }

    private static string CodeOf(string name) => name.Split('_')[0];
}
