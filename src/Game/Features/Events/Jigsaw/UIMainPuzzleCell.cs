using System.Collections;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>One of the pictures: locked, in pieces or complete.</summary>
public sealed class UIMainPuzzleCell : Component
{
    private const string IsFinish = "isFinish";

    // Seconds until the light, and as long as it lasts.
    private const float UntilLight = 0.5f, LightSeconds = 3;

    [Field] private Image MainPicture = null!;
    [Field] private SceneObject LockPicture = null!, PuzzleDoneTip = null!;
    [Field] private Animator Anim = null!;

    private EntityActivityJigsawPicture.Data row = null!;

    public string StoryId => row.StoryLocId;

    public bool IsComplete => IsDone(GetPictureName());

    public bool IsLocked => GetPrePictureName().Length > 0 && !IsDone(GetPrePictureName()) && !IsComplete;

    public string GetPictureName() => row.PictureFileName;

    /// <summary>The picture that has to be complete before this one; empty for none.</summary>
    public string GetPrePictureName() => row.PrePictureName;

    public void Init(EntityActivityJigsawPicture.Data row)
    {
        this.row = row;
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

    public void OnPictureClick() => TamberEventManager.Raise(new PictureClickEvent(this));

    protected override void OnEnable()
    {
        this.Listen<JigsawPuzzlePictureFinish>(OnJigsawPuzzlePictureFinish);
        this.Listen<PictureLockStateChange>(OnLockState);
    }

    private void OnJigsawPuzzlePictureFinish(JigsawPuzzlePictureFinish finish)
    {
        if (finish.CurPuzzleName != GetPictureName())
            return;
        finish.IsCelebrated = true;
        StartRoutine(Shine());
    }

    private void OnLockState(PictureLockStateChange _) => SetPuctureLockState(IsLocked);

    private IEnumerator Shine()
    {
        TamberEventManager.Raise(new JigsawPuzzleButtonHide());
        yield return Wait.RealSeconds(UntilLight);
        Anim.SetTrigger(IsFinish);
        Refresh();
        yield return Wait.RealSeconds(LightSeconds);
        TamberEventManager.Raise(new FinishLightEffectComplete());
    }

    private static bool IsDone(string name) => PlayerDataManager.Instance.GetPuzzleActivityDataByName(name)?.IsCompleted == true;
}
