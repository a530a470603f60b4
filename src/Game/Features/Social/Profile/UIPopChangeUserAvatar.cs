/*
 * Builds the cells of both lists in OnCreate; Init then brings them in line with what the player
 * owns and wears. A tap on an unlocked cell ends in OnAvatar or OnAvatarFrame, which stores the
 * number, redraws the preview and the caller's avatar, and calls the registered callback. A tap on
 * a locked one changes the preview but not the stored choice. Close saves the player data and
 * drops the callback.
 */
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player chooses a picture and a frame. Each choice counts at once.</summary>
public sealed class UIPopChangeUserAvatar : UIOrvaneAnimView
{
    /// <summary>Everybody has these pictures.</summary>
    private static readonly int[] DefaultAvatarList = [0, 1, 2, 3, 4, 5, 6, 7];

    /// <summary>The highest numbers.</summary>
    [Field] private int AvatarCount, FrameCount;

    [Field] private Image BgImage = null!;
    [Field] private UIChangeAvatarCell AvatarPrefab = null!;
    [Field] private SceneObject AvatarAreaTrans = null!, AvatarFrameAreaTrans = null!;
    [Field] private UITapBar TapBar = null!;
    [Field] private SceneObject AvatarArea = null!, AvatarFrameArea = null!;
    [Field] private UIUserAvatar PopUserAvatar = null!;

    private readonly List<UIChangeAvatarCell> pictures = [];
    private readonly List<UIChangeAvatarFrameCell> frames = [];

    private UIUserAvatar? MeUserAvatar;
    private Action? ButtonCallBack;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>
    /// Text that is no number counts as picture 0.
    /// </summary>
    private static int Picture => ProfilePictures.Parse(Player.Avatar) ?? 0;

    /// <param name="userAvatar">The caller's own, which follows each choice.</param>
    public void Init(UIUserAvatar? userAvatar)
    {
        MeUserAvatar = userAvatar;
        // Unlocking goes one way: another Init opens what the player has gained since, but locks
        // nothing again.
        foreach (var cell in pictures)
        {
            if (Player.OwnedAvatarList.Contains(cell.AvatarID) || DefaultAvatarList.Contains(cell.AvatarID))
                cell.SetUnlockState();
            cell.SwitchAvatarCell(cell.AvatarID == Picture);
        }
        PutLast(pictures.Where(static cell => cell.IsLock));

        var frame = ProfilePictures.Parse(Player.AvatarFrame) ?? 0;
        foreach (var cell in frames)
        {
            if (cell.AvatarFrameID == 0 || Player.OwnedAvatarFrameList.Contains(cell.AvatarFrameID))
                cell.SetUnlockState();
            else
                cell.CheckVipFrame();
            cell.SwitchAvatarCell(cell.AvatarFrameID == frame);
        }
        PutLast(frames.Where(static cell => cell.IsLock));
        OnChangeThisFrame();
    }

    public void RegisterButtonCallBack(Action? callback) => ButtonCallBack = callback;

    public void OnAvatar(int avatarId)
    {
        // Stored before the redraw, because InitAvatar and TryChangeBgImage read the number from
        // the player data and not from an argument.
        Player.Avatar = ProfilePictures.ToId(avatarId);
        SwitchAvatar(avatarId);
        ButtonCallBack?.Invoke();
    }

    public void OnAvatarFrame(int frameId)
    {
        Player.AvatarFrame = ProfilePictures.ToId(frameId);
        SwitchAvatarFrame(frameId);
        ButtonCallBack?.Invoke();
    }

    public void SwitchAvatar(int avatarId) => OnChangeFrameAndAvatar();

    public void SwitchAvatarFrame(int frameId) => OnChangeFrameAndAvatar();

    public void OnChangeFrameAndAvatar()
    {
        OnChangeMeAvatar();
        OnChangeThisFrame();
    }

    public void OnChangeMeAvatar()
    {
        // The avatar belongs to the caller: Init may have been given null, or it may be gone by
        // now.
        if (MeUserAvatar.Alive())
            MeUserAvatar.InitAvatar();
    }

    public void OnChangeThisFrame()
    {
        PopUserAvatar.InitAvatar();
        TryChangeBgImage();
    }

    public void TryChangeBgImage() => TryChangeTempBgImage(Picture);

    /// <summary>
    /// Locked pictures come here by their own number, so the background can differ from the stored
    /// choice until the next redraw.
    /// </summary>
    public void TryChangeTempBgImage(int avatarId)
    {
        ProfilePictures.Show(BgImage, avatarId);
        BgImage.Sprite = BgImage.Sprite?.Blurred();
    }

    public void OnResetAvatarBtnClick()
    {
        Player.Avatar = Player.AvatarFrame = ProfilePictures.ToId(0);
        // No cell event is raised here, so the marks are set by hand.
        foreach (var cell in pictures.Where(static cell => !cell.IsLock))
            cell.SwitchAvatarCell(cell.AvatarID == 0);
        foreach (var cell in frames.Where(static cell => !cell.IsLock))
            cell.SwitchAvatarCell(cell.AvatarFrameID == 0);
        OnChangeFrameAndAvatar();
    }

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Close()
    {
        base.Close();
        ButtonCallBack = null;
        Player.Save();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // AvatarCount is the highest number and not a length: 9 makes ten cells, from 9 down to 0.
        for (var id = AvatarCount; id >= 0; id--)
        {
            var cell = AvatarPrefab.Instantiate(AvatarAreaTrans);
            cell.Object.SetActive(true);
            // The callback takes the number from the cell, because id is one variable for the
            // whole loop and would be -1 by the time of a tap.
            cell.Init(id, () => OnAvatar(cell.AvatarID), locked =>
            {
                PopUserAvatar.TryDressUpAvatar(locked);
                TryChangeTempBgImage(locked);
            });
            pictures.Add(cell);
        }
        // MakeFrame adds a frame beside the others, where PutFrame would clear the list each time.
        // It gives null if there is neither a template for the number nor one for 0, and that
        // number is then left out.
        for (var id = FrameCount; id >= 0; id--)
            if (ProfilePictures.MakeFrame(AvatarFrameAreaTrans, id) is { } frame)
            {
                frame.Init(id, () => OnAvatarFrame(frame.AvatarFrameID), PopUserAvatar.TryDressUpAvatarFrame);
                frames.Add(frame);
            }
        TapBar.Init();
        TapBar.RegisterTapAction(0, () => ShowPage(isFrames: false));
        TapBar.RegisterTapAction(1, () => ShowPage(isFrames: true));
        TapBar.ToggleSort(0);
    }

    /// <summary>
    /// Each cell in turn goes to the end, so they keep their order among themselves: locked cells 9
    /// and 8 become the last two, 9 before 8.
    /// </summary>
    private static void PutLast(IEnumerable<Component> cells)
    {
        foreach (var cell in cells.ToList())
            cell.Object.SetAsLastSibling();
    }

    private void ShowPage(bool isFrames)
    {
        AvatarArea.SetActive(!isFrames);
        AvatarFrameArea.SetActive(isFrames);
    }
}
