using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>One of the pictures: locked, in pieces or complete.</summary>
public sealed class UIMainPuzzleCell : Component
{
    private const string IsFinish = "isFinish";

    [Field] private Image MainPicture = null!;
    [Field] private SceneObject LockPicture = null!, PuzzleDoneTip = null!;
    [Field] private Animator Anim = null!;

    private EntityActivityJigsawPicture.Data row = null!;
    private Action<UIMainPuzzleCell>? tapped;

    public string StoryId => row.StoryLocId;

    public bool IsComplete => IsDone(GetPictureName());

    public bool IsLocked => GetPrePictureName().Length > 0 && !IsDone(GetPrePictureName()) && !IsComplete;

    public string GetPictureName() => row.PictureFileName;

    /// <summary>The one that has to be complete first; empty for none.</summary>
    public string GetPrePictureName() => row.PrePictureName;

    public void Init(EntityActivityJigsawPicture.Data row, Action<UIMainPuzzleCell> tapped)
    {
        (this.row, this.tapped) = (row, tapped);
        Refresh();
    }

    public void Refresh()
    {
        if (IsComplete)
            ReplaceDonePicture();
        else
            SetNormalPicture();
        SetPuctureLockState(IsLocked);
        SetPictureDoneTip(IsComplete);
    }

    public void SetNormalPicture() => MainPicture.Sprite = ResourcesAsset.Load<Sprite>(row.JigsawPath + row.MainPictureName);

    public void ReplaceDonePicture() => MainPicture.Sprite = ResourcesAsset.Load<Sprite>(row.JigsawPath + row.OriginPictureName);

    public void SetPuctureLockState(bool isLocked) => LockPicture.SetActive(isLocked);

    public void SetPictureDoneTip(bool isDone) => PuzzleDoneTip.SetActive(isDone);

    /// <summary>The moment it is complete.</summary>
    public void Shine()
    {
        Anim.SetTrigger(IsFinish);
        Refresh();
    }

    public void OnPictureClick() => tapped?.Invoke(this);

    private static bool IsDone(string name) => PlayerDataManager.Instance.GetPuzzleActivityDataByName(name)?.IsCompleted == true;
}
