using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A thing to try on.</summary>
public class UIUserImageImageChooseCell : Component
{
    [Field] protected Button Btn = null!;
    [Field] protected Image? Image;
    [Field] protected SceneObject? Lock, Check, Redpoint;

    public EntityUserImage.Data? Data { get; private set; }

    protected UserImagePart Part { get; set; }

    protected static UserImageManager Wardrobe => UserImageManager.Instance;

    public virtual void Init(EntityUserImage.Data? row, UserImagePart part)
    {
        (Data, Part) = (row, part);
        if (row is null)
            return;
        if (Image.Alive())
            ShowThumbnail(Image, row, part);
        Lock?.SetActive(NeedShowUnlockTips());
        SetStatus(Wardrobe.GetCurPreviewImage(part) == row.ID);
        Redpoint?.SetActive(UserDataManager.Instance.IsUserImageToBeWorn(part, UserImageManager.GetModelName(row.Model), row.ID));
    }

    public virtual void SetStatus(bool active) => Check?.SetActive(active);

    public virtual bool HasLock() => Data is not null && Wardrobe.HasLock(Data);

    public virtual bool NeedShowUnlockTips() => Data is not null && HasLock() && !Wardrobe.IsOwned(Data, Part);

    /// <summary>Gifts of an event show from its first day on, also when it is over.</summary>
    public virtual bool IsShow()
    {
        if (Data is not { ActivityType.Length: > 0, ActivityID.Length: > 0 } row)
            return true;
        var (start, end) = DataEntityManager.Instance.GetActivityDuration(row);
        if (start == 0 || end == 0)
            LogUtil.Error($"[Activity] {row.ActivityType} - {row.ActivityID} is not exist!");
        return TimeUtil.Timestamp >= start;
    }

    public virtual void OnImageChooseCell()
    {
        if (Data is not { } row)
            return;
        if (row.Model == 0 || row.Model == Wardrobe.CurSelectedModelIndex)
        {
            if (Wardrobe.GetCurPreviewImage(Part) != row.ID)
                TryOn(row);
            return;
        }
        if (UIPopCommonWarningMin.CreateView("TIPS_IS_CHANGE_MODEL", "", "", "", bSingleButton: false) is not { } question)
            return;
        question.RegisterButton(() =>
        {
            Wardrobe.SetModel(row.Model);
            TryOn(row);
        }, null);
        question.Open();
    }

    public virtual void SwitchCell()
    {
        TamberEventManager.Raise(NeedShowUnlockTips() ? new ShowUserImageUnlockTipsEvent(Data, Part) : new ShowUserImageUnlockTipsEvent());
        TamberEventManager.Raise(new SwitchImageChooseEvent(Data?.ID ?? ""));
    }

    internal static void ShowThumbnail(Image image, EntityUserImage.Data row, UserImagePart part)
    {
        if (ResourcesAsset.Load<Sprite>(ResourcesRoute.UserImageThumbnails(row.ID, part, row.Model)) is { } picture)
            image.Sprite = picture;
    }

    protected override void OnCreate() => Btn.Clicked.AddListener(OnImageChooseCell);

    private void TryOn(EntityUserImage.Data row)
    {
        if (NeedShowUnlockTips())
            TamberEventManager.Raise(new ShowUserImageUnlockTipsEvent(row, Part));
        else
        {
            TamberEventManager.Raise(new ShowUserImageUnlockTipsEvent());
            Wardrobe.SetCurImage(Part, row.ID);
        }
        Wardrobe.SetCurPreviewImage(Part, row.ID);
        Redpoint?.SetActive(false);
        TamberEventManager.Raise(new SwitchImageChooseEvent(row.ID));
    }
}

/// <summary>Takes off what is there.</summary>
public sealed class UIUserImageImageChooseCellEmpty : UIUserImageImageChooseCell
{
    public override void Init(EntityUserImage.Data? row, UserImagePart part)
    {
        Part = part;
        SetStatus(Wardrobe.GetCurPreviewImage(part).Length == 0);
    }

    public override bool HasLock() => false;

    public override bool NeedShowUnlockTips() => false;

    public override bool IsShow() => true;

    public override void OnImageChooseCell()
    {
        if (Wardrobe.GetCurPreviewImage(Part).Length == 0)
            return;
        Wardrobe.SetCurImage(Part, "");
        Wardrobe.SetCurPreviewImage(Part, "");
        Wardrobe.DeleteImageCart(Part);
        SwitchCell();
    }

    public override void SwitchCell()
    {
        TamberEventManager.Raise(new ShowUserImageUnlockTipsEvent());
        TamberEventManager.Raise(new SwitchImageChooseEvent(""));
    }
}
