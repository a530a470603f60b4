/*
 * Turns a tap on a listed cell into the player's picture number and then calls whoever registered.
 * The choice is in the player data at once, but it is saved in Close, which also drops the
 * callback, so that has to be registered again for the next opening.
 */
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A few pictures to choose from, on a panel that slides in. No view has it yet.</summary>
public sealed class UIChangeUserAvatarPlane : Component
{
    private const string In_Anim = "in", Out_Anim = "out";

    [Field] private Animator Anim = null!;
    [Field] private List<UIChangeAvatarCell> AvatarCellList = [];

    private Action? ButtonCallBack;

    public void RegisterButtonCallBack(Action? callback) => ButtonCallBack = callback;

    public void OnAvatar(int avatarId)
    {
        PlayerDataManager.Instance.Avatar = ProfilePictures.ToId(avatarId);
        ButtonCallBack?.Invoke();
    }

    public void SwitchAvatar(int avatarId) { }

    public void Open()
    {
        Object.SetActive(true);
        Anim.Play(In_Anim);
    }

    public void Close()
    {
        ButtonCallBack = null;
        PlayerDataManager.Instance.Save();
        // The object stays active while it slides out; PostClose switches it off.
        Anim.Play(Out_Anim);
    }

    /// <summary>The panel has slid out.</summary>
    public void PostClose() => Object.SetActive(false);

    protected override void OnStart()
    {
        foreach (var cell in AvatarCellList)
            cell.Btn.Clicked.AddListener(() => OnAvatar(cell.AvatarID));
    }
}
