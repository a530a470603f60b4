using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>All ways to a thing that is still locked: to buy it, to read for it, to win it.</summary>
public sealed class UIUserImageUnlockTips : Component
{
    [Field] private SceneObject UnlockStoryGroup = null!, UnlockPurchase = null!, UnlockActivityGroup = null!;
    [Field] private Image BookCover = null!, ActivityIcon = null!;
    [Field] private UITextLocalization BookName = null!, ImageName = null!, ImageDes = null!, UnlockChapter = null!, UnlockPrice = null!, ActivityName = null!;
    [Field] private Button UnlockRead = null!, UnlockGoToActivity = null!;
    [Field] private float flyDuration = 0.32f, flyOverWaitTime = 0.1f;
    [Field] private Curve? flyCurve;

    private EntityUserImage.Data? Data;
    private UserImagePart Part;
    private string StoryCode = "";
    private UIBookImageLoader? ImageLoader;

    private static UserImageManager Wardrobe => UserImageManager.Instance;

    public void Init(EntityUserImage.Data row, UserImagePart part)
    {
        (Data, Part) = (row, part);
        RefreshView();
    }

    public void RefreshView()
    {
        HideAllView();
        if (Data is not { } row)
            return;
        ImageName.text = "NAME_" + row.ID.ToUpperInvariant();
        ImageDes.text = "DES_" + row.ID.ToUpperInvariant();
        if (row.Price.Count > 0)
            ShowPriceView();
        if (row.UnlockStory.Length > 0)
            ShowStoryView();
        if (row is { ActivityID.Length: > 0, ActivityType.Length: > 0 })
            ShowActivityView();
        Layout.RebuildNow(Object);
    }

    public void HideAllView()
    {
        HidePriceView();
        HideStoryView();
        HideActivityView();
    }

    public void ShowPriceView()
    {
        UnlockPurchase.SetActive(true);
        if (Data is { Price: [_, var price] })
        {
            UnlockPrice.text = $"{price}";
            return;
        }
        LogUtil.Error($"[UIUserImageUnlockTips] Image {Data?.ID} Price length not illegal!");
        HidePriceView();
    }

    public void ShowStoryView()
    {
        if (Data is null || !UserImageManager.TryReadUnlockStory(Data, out StoryCode, out var chapter))
            return;
        UnlockStoryGroup.SetActive(true);
        UnlockRead.Object.SetActive(true);
        ImageLoader ??= new UIBookImageLoader(BookCover);
        ImageLoader.StoryCode = StoryCode;
        ImageLoader.TryDownloadSprite();
        BookName.text = "FULLNAME_" + StoryCode;
        UnlockChapter.SetParam("CHAPTER", $"{chapter}", refresh: true);
    }

    public void ShowActivityView()
    {
        // A season that doesn't give it is no way to it.
        if (Data is not { } row || (row.ActivityType == nameof(ActivityType.ReadingReward) && !DataEntityManager.Instance.IsInReadingRewards(Part, row.ID)))
            return;
        var (start, end) = DataEntityManager.Instance.GetActivityDuration(row);
        if (start == 0 || end == 0)
        {
            LogUtil.Error($"[UIUserImageUnlockTips] {row.ActivityType} - {row.ActivityID} is not exist!");
            return;
        }
        var now = TimeUtil.Timestamp;
        UnlockActivityGroup.SetActive(true);
        UnlockGoToActivity.Object.SetActive(start <= now && now < end);
        if (now < start)
            LogUtil.Error($"[UIUserImageUnlockTips] Image {row.ID} Activity {row.ActivityType} - {row.ActivityID} is illegal! now:{now} start:{start} end:{end}");
        if (ResourcesAsset.TryLoad<Sprite>(ResourcesRoute.UserImageActivityIcon(row.ActivityID), out var icon))
            ActivityIcon.Sprite = icon;
        ActivityName.text = $"NAME_{row.ActivityType.ToUpperInvariant()}_{row.ActivityID.ToUpperInvariant()}";
    }

    public void HidePriceView() => UnlockPurchase.SetActive(false);

    public void HideStoryView()
    {
        UnlockStoryGroup.SetActive(false);
        UnlockRead.Object.SetActive(false);
    }

    public void HideActivityView()
    {
        UnlockActivityGroup.SetActive(false);
        UnlockGoToActivity.Object.SetActive(false);
    }

    /// <summary>The figure wears the new thing at once.</summary>
    public void OnPurchaseBtn()
    {
        if (Data is not { Price: [_, var price] } row || UIUserImagePurchasePlane.TellPoor(price))
            return;
        var (part, bought) = (Part, new Dictionary<UserImagePart, EntityUserImage.Data> { [Part] = row });
        Wardrobe.RequestPurchasePlayerImageComponents(bought, Wardrobe.CurSelectedModel, () =>
        {
            Wardrobe.DealImageCart(bought);
            Wardrobe.AddImage(part, row.Model, row.ID);
            if (row.Model != 0 && row.Model != Wardrobe.CurSelectedModelIndex)
                Wardrobe.SetModel(row.Model);
            Wardrobe.SetCurImage(part, row.ID);
            Wardrobe.SetCurPreviewImage(part, row.ID);
            TamberEventManager.Raise(new ShowUserImageUnlockTipsEvent());
            TamberEventManager.Raise(new RefreshUserImageBottomChooseEvent());
        }, null);
    }

    /// <summary>The cover flies to the story's page.</summary>
    public void OnReadNowBtn() => PosterFly.Begin(StoryCode, ShowBookPosterFlyAnim);

    public Sequence? ShowBookPosterFlyAnim() => PosterFly.Fly(this, BookCover, StoryCode, EnterStorySource.lobby_poster,
        new StoryEnterAnalyticsContext("image_unlock", "", 0, "", 0), flyDuration, flyCurve, flyOverWaitTime);

    public void OnGoToActivityBtn()
    {
        if (Data is not { ActivityID.Length: > 0 } row || !Enum.TryParse<ActivityType>(row.ActivityType, out var type))
            return;
        var events = ActivitiesManager.Instance;
        switch (type)
        {
            case ActivityType.PiggyBank when events.IsPiggyBankActive():
                Open("UIPopPiggyBank");
                break;
            case ActivityType.ReadingReward when PlayerDataManager.Instance.IsInReadingRewardDuration():
                UISubviewReadingReward.OpenAsPopup();
                break;
            case ActivityType.LimitedPack when events.IsLimitedPackActive():
                Open("UIPopActivityLimitedPack");
                break;
            case ActivityType.SignInSevenDays when events.IsSignInSevenDaysActive():
                Open(nameof(UIPopSignInSevenDays));
                break;
            case ActivityType.KeyFree when events.IsKeyFreeActive():
                if (WindowManager.Instance?.LoadPanel<UIPopKeyFree>(nameof(UIPopKeyFree)) is { } stories)
                {
                    stories.InitView(EnterStorySource.page_me);
                    stories.Open();
                }
                break;
        }

        static void Open(string view) => WindowManager.Instance?.OpenPanel(view);
    }

    protected override void OnLateUpdate() => ImageLoader?.Display();
}
