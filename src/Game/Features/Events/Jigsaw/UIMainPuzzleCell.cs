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

    public string PuzzleName => row.PictureFileName;

    public string StoryId => row.StoryLocId;

    public bool IsComplete => IsDone(PuzzleName);

    /// <summary>Another one has to be complete first.</summary>
    public bool IsLocked => row.PrePictureName.Length > 0 && !IsDone(row.PrePictureName) && !IsComplete;

    public void Init(EntityActivityJigsawPicture.Data row, Action<UIMainPuzzleCell> tapped)
    {
        (this.row, this.tapped) = (row, tapped);
        Refresh();
    }

    public void Refresh()
    {
        MainPicture.Sprite = ResourcesAsset.Load<Sprite>(row.JigsawPath + (IsComplete ? row.OriginPictureName : row.MainPictureName));
        LockPicture.SetActive(IsLocked);
        PuzzleDoneTip.SetActive(IsComplete);
    }

    /// <summary>The moment it is complete.</summary>
    public void Shine()
    {
        Anim.SetTrigger(IsFinish);
        Refresh();
    }

    public void OnPictureClick() => tapped?.Invoke(this);

    private static bool IsDone(string name) => PlayerDataManager.Instance.GetPuzzleActivityDataByName(name)?.IsCompleted == true;
}
