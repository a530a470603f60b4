using System.Collections;
using System.Numerics;

namespace Quorvel.UI;

public enum UserImageViewState
{
    None,
    Downloading,
    MainButtonGroup,
    ChooseAppearance,
    ChooseOutfit,
    ChooseBackground,
    ChooseAccessory,
    PurchasePlane,
}

/// <summary>The player dresses up. What may be worn is worn at once; what is only tried on can be bought at the end.</summary>
public sealed class UISubviewUserImage : UIOrvaneAnimView
{
    [Field] private UserImageView UserImageView = null!;
    [Field] private SceneObject MainButton = null!, BottomChoose = null!;
    [Field] private Image BackgroundBtnImage = null!;
    [Field] private UIUserImageBottomChoose ChooseAppearance = null!, ChooseOutfit = null!, ChooseBackground = null!, ChooseAccessory = null!;
    [Field] private UIUserImageUnlockTips UnlockTips = null!;
    [Field] private UIUserImagePurchasePlane PurchasePlane = null!;
    [Field] private UICommentLoading CommentLoading = null!;

    private UserImageViewState State;
    private bool isClosing;

    /// <summary>What the figure fills.</summary>
    private (int Width, int Height, Vector2 Canvas) fitted;

    private (int Width, int Height, Vector2 Canvas) Room => (Screen.Width, Screen.Height, Object.Box.Size);

    private static UserImageManager Wardrobe => UserImageManager.Instance;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        TamberEventManager.Raise(new HideTopBarEvent());
        Wardrobe.CheckUnlockState();
        Wardrobe.InitImageModel();
        FitScreen();
        UserImageView.RefreshView();
        StartRoutine(Prepare());
    }

    /// <summary>First the figure comes back to the middle.</summary>
    public override void Close()
    {
        if (isClosing)
            return;
        isClosing = true;
        UnlockTips.Object.SetActive(false);
        UserImageView.MoveMiddle(() =>
        {
            base.Close();
            TamberEventManager.Raise(new ShowTopBarEvent());
            TamberEventManager.Raise(new RefreshPageMeEvent());
        });
    }

    public override bool CanEscape => !isClosing && State != UserImageViewState.Downloading;

    public override void OnEscape()
    {
        switch (State)
        {
            case UserImageViewState.MainButtonGroup: OnCloseButton(); break;
            case UserImageViewState.PurchasePlane: PurchasePlane.OnCloseBtn(); break;
            default: OnBackButton(); break;
        }
    }

    public void OnBackgroundButton() => ChangeState(UserImageViewState.ChooseBackground);

    public void OnPeopleButton() => ChangeState(UserImageViewState.ChooseAppearance);

    public void OnOutfitButton() => ChangeState(UserImageViewState.ChooseOutfit);

    public void OnAccessoryButton() => ChangeState(UserImageViewState.ChooseAccessory);

    public void OnBackButton() => ChangeState(UserImageViewState.MainButtonGroup);

    /// <summary>Nothing is behind this button yet.</summary>
    public void OnShowButton() => LogUtil.Error("OnShowButton");

    public void OnCloseButton()
    {
        UserImageView.RefreshView();
        if (Wardrobe.ImageCartDic.Count == 0)
        {
            Wardrobe.SaveCurImageModel();
            Wardrobe.ClearCurImageModel();
            Close();
            return;
        }
        ChangeState(UserImageViewState.PurchasePlane);
        PurchasePlane.RegisterCloseCallBack(Close);
        UserImageView.MoveMiddle();
    }

    public void ChangeState(UserImageViewState state)
    {
        if (state == State)
            return;
        State = state;
        var chooser = state switch
        {
            UserImageViewState.ChooseAppearance => ChooseAppearance,
            UserImageViewState.ChooseOutfit => ChooseOutfit,
            UserImageViewState.ChooseBackground => ChooseBackground,
            UserImageViewState.ChooseAccessory => ChooseAccessory,
            _ => null,
        };
        CommentLoading.SetStatus(state == UserImageViewState.Downloading, false);
        MainButton.SetActive(state == UserImageViewState.MainButtonGroup);
        BottomChoose.SetActive(chooser is not null);
        foreach (var each in (UIUserImageBottomChoose[])[ChooseAppearance, ChooseOutfit, ChooseBackground, ChooseAccessory])
            each.Object.SetActive(each == chooser);
        UnlockTips.Object.SetActive(false);
        PurchasePlane.Object.SetActive(state == UserImageViewState.PurchasePlane);
        chooser?.Init();
        if (state == UserImageViewState.PurchasePlane)
            PurchasePlane.Init();
        if (state != UserImageViewState.MainButtonGroup)
            return;
        UserImageView.MoveMiddle();
        if (ResourcesAsset.Load<Sprite>(ResourcesRoute.UserImageBackgroundThumbnailCircles(Wardrobe.GetCurPreviewImage(UserImagePart.Background))) is { } picture)
            BackgroundBtnImage.Sprite = picture;
    }

    protected override void OnEnable() => this.Listen<ShowUserImageUnlockTipsEvent>(OnUnlockTips);

    protected override void OnUpdate()
    {
        // A desktop window changes its size at any time.
        if (fitted != Room)
            FitScreen();
    }

    private void FitScreen()
    {
        fitted = Room;
        UserImageView.Init(fitted.Canvas);
    }

    private IEnumerator Prepare()
    {
        ChangeState(UserImageViewState.Downloading);
        yield return Wait.NextFrame;
        yield return Wait.NextFrame;
        ChangeState(UserImageViewState.MainButtonGroup);
        UserImageView.CloseSilhouette();
    }

    private void OnUnlockTips(ShowUserImageUnlockTipsEvent tips)
    {
        UnlockTips.Object.SetActive(tips.Data is not null);
        if (tips.Data is null)
        {
            UserImageView.MoveMiddle();
            return;
        }
        UnlockTips.Init(tips.Data, tips.Part);
        UserImageView.MoveLeft();
    }
}
