namespace Quorvel.UI;

/// <summary>Shows how to get something, or hides that again.</summary>
/// <param name="data">Null: hide.</param>
public sealed class ShowUserImageUnlockTipsEvent(EntityUserImage.Data? data = null, UserImagePart part = default) : TamberGameEvent
{
    public readonly EntityUserImage.Data? Data = data;
    public readonly UserImagePart Part = part;
}

/// <summary>Another thing is tried on; empty for nothing.</summary>
public sealed class SwitchImageChooseEvent(string id) : TamberGameEvent
{
    public readonly string ID = id;
}

/// <summary>The player owns something new.</summary>
public sealed class RefreshUserImageBottomChooseEvent : TamberGameEvent;
