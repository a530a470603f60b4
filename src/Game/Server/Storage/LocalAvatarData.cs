namespace Quorvel.UserData;

/// <summary>The save file of one player's avatar. The server has no place for it, so it stays on this device.</summary>
public sealed class LocalAvatarData : BasicUserData<LocalAvatarData>
{
    public PlayerImage Image { get; private set; } = new();

    protected override string ClassName => "LocalAvatarData";

    /// <summary>A damaged file is kept aside and counts as nothing.</summary>
    public static LocalAvatarData Create(int userId)
    {
        try
        {
            return Create(userId.ToString(), timeSensitive: true);
        }
        catch (Exception exception) when (LocalStorage.IsDamage(exception))
        {
            LogUtil.Error($"[LocalAvatarData] The avatar of player {userId} can't be read: {exception.Message}");
            return CreateEmpty(userId.ToString(), timeSensitive: true);
        }
    }

    protected override void Write(SaveDocument document)
    {
        base.Write(document);
        document.Put("Image", Image);
    }

    protected override void Read(SaveDocument document)
    {
        base.Read(document);
        Image = document.Get("Image", Image) ?? new PlayerImage();
    }
}
