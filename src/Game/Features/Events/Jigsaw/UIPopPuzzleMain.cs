using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The pictures of the jigsaw side by side, and gifts for those that are complete.</summary>
public sealed class UIPopPuzzleMain : UIOrvaneAnimView, IPointerDown
{
    // Seconds, once the light over a finished picture has gone.
    private const float StorySeconds = 1.5f, UntilBar = 1.6f, BarSeconds = 1.5f, UntilFree = 0.1f;

    [Field] private Image ProgressCompleteBar = null!;
    [Field] private UIPuzzleProgressPointCell ProgressPointPrefab = null!;
    [Field] private SceneObject PointsArea = null!;
    [Field] private float progressMaxWidth = 944;

    /// <summary>For the picture in the middle. One that is complete has neither.</summary>
    [Field] private SceneObject UnlockedBtn = null!, LockedBtn = null!;

    /// <summary>The picture's story, told when it is complete.</summary>
    [Field] private SceneObject StoryArea = null!;

    [Field] private UITextLocalization StoryText = null!, TimeText = null!;
    [Field] private Label CoinCount = null!;
    [Field] private UIMainPuzzleCell MainPicturePrefab = null!;
    [Field] private SceneObject MainPictureScrollList = null!;
    [Field] private PuzzleScrollView puzzleScrollView = null!;
    [Field] private UIWarningPlane ContentWarning = null!;

    private readonly List<UIMainPuzzleCell> pictures = [];
    private readonly List<UIPuzzleProgressPointCell> points = [];
    private bool locksInput;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private UIMainPuzzleCell Current => pictures[puzzleScrollView.CenterIndex];

    public override void Show()
    {
        base.Show();
        var done = Player.GetCompletePuzzlePictureCount();
        Layout.RebuildNow(MainPictureScrollList);
        puzzleScrollView.SetCenterChild(done < pictures.Count ? done : 0);
        RefreshProgress();
        StartRoutine(Countdown.Run(static () => Activities.GetPuzzleEventLeftTime(), () => Activities.SetPuzzleEventLeftDayString(TimeText, false), Close));
        AurivoxAudioManager.Instance.PostEvent("BGM_Home_JigSaw_Play");
    }

    public override void Close()
    {
        AurivoxAudioManager.Instance.PostEvent("BGM_Home_JigSaw_Stop");
        base.Close();
    }

    public void RefreshProgress()
    {
        RefreshPicture();
        ProgressCompleteBar.FillAmount = ShareOfPictures();
        RefreshPoints();
    }

    /// <summary>A picture has just been completed: its story appears, the way to the next gift grows, and the gift lights up. Then the player goes on.</summary>
    public void RefreshWithAnimation()
    {
        RefreshPicture();
        var story = StoryArea.GetOrAdd<CanvasGroup>();
        story.Alpha = 0;
        new Sequence().OwnedBy(this).IgnoreTimeScale()
            .Append(story.FadeTo(1, StorySeconds))
            .Insert(UntilBar, ProgressCompleteBar.FillTo(ShareOfPictures(), BarSeconds))
            .AppendCallback(RefreshPoints)
            .AppendInterval(UntilFree)
            .OnComplete(Free);
    }

    public void OnJigsawPuzzleButtonClick()
    {
        CloseBubbles();
        if (Current.IsLocked)
            UITipCache.Instance.AddTipsDict("JIGSAW_LOCK_TIP");
        else if (!Current.IsComplete && WindowManager.Instance?.LoadPanel<UIPopPuzzleView>("UIPopPuzzle") is { } board)
        {
            board.Refresh(Current.GetPictureName());
            board.Open();
        }
    }

    public void OnWarningClick()
    {
        CloseBubbles();
        ContentWarning.Open();
    }

    /// <summary>A press beside an open explanation closes it.</summary>
    public void OnPointerDown(PointerEvent pointer) => CloseBubbles();

    protected override void OnCreate()
    {
        base.OnCreate();
        ProgressPointPrefab.Object.SetActive(false);
        MainPicturePrefab.Object.SetActive(false);
        foreach (var row in DataEntityManager.Instance.JigsawPicture)
        {
            var picture = MainPicturePrefab.Instantiate(MainPictureScrollList);
            picture.Object.SetActive(true);
            picture.Init(row);
            pictures.Add(picture);
        }
        puzzleScrollView.OnCenterChildrenChanged += RefreshPicture;
    }

    protected override void OnEnable()
    {
        this.Listen<PuzzleOpenOrCloseEvent>(OnActivity);
        this.Listen<PuzzleDataRefreshEvent>(OnProgress);
        this.Listen<JigsawPuzzleButtonHide>(OnHidePlay);
        this.Listen<FinishLightEffectComplete>(OnFinished);
        this.Listen<PictureClickEvent>(OnPicture);
        this.Listen<ClosePuzzleRewardPopFrame>(OnCloseBubbles);
        this.Listen<UpdateStatusCount>(OnCoins);
    }

    // The activity may end while a complete picture is still celebrated.
    protected override void OnDisable() => Free();

    private void Free()
    {
        if (locksInput)
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        locksInput = false;
    }

    private float ShareOfPictures() => (float)Player.GetCompletePuzzlePictureCount() / pictures.Count;

    private static void CloseBubbles() => TamberEventManager.Raise(new ClosePuzzleRewardPopFrame());

    private void RefreshPicture()
    {
        pictures.ForEach(static picture => picture.Refresh());
        LockedBtn.SetActive(Current.IsLocked);
        UnlockedBtn.SetActive(!Current.IsLocked && !Current.IsComplete);
        StoryArea.SetActive(Current.IsComplete);
        StoryText.text = Current.StoryId;
        CoinCount.Text = CountText.Of(Player.PuzzleCoin);
    }

    private void RefreshPoints()
    {
        foreach (var point in points)
            point.Object.Destroy();
        points.Clear();
        if (DataEntityManager.Instance.GetPuzzleRewards(Activities.GetCurPuzzleActivityID() ?? "") is not { } row)
            return;
        for (var i = 0; i < row.RewardPoints.Count; i++)
        {
            var point = ProgressPointPrefab.Instantiate(PointsArea);
            point.Object.SetActive(true);
            point.Object.Box.AnchoredPosition = point.Object.Box.AnchoredPosition with { X = progressMaxWidth * row.RewardPoints[i] / pictures.Count };
            point.SetRewardPoint(i, row.RewardPoints[i].ToString(), isLast: i == row.RewardPoints.Count - 1,
                Player.PuzzleEvent.RewardClaimedState?.GetValueOrDefault(i) == true, Player.GetCompletePuzzlePictureCount() >= row.RewardPoints[i]);
            point.SetRewards(row.Rewards[i]);
            point.OnClaimRewardComplete += RefreshProgress;
            points.Add(point);
        }
    }

    /// <summary>The explanation would lie over the gift whose preview opens.</summary>
    private void OnCloseBubbles(ClosePuzzleRewardPopFrame _) => ContentWarning.Close();

    /// <summary>A tap on a picture beside the middle brings it there.</summary>
    private void OnPicture(PictureClickEvent tap)
    {
        if (tap.Picture == Current)
        {
            OnJigsawPuzzleButtonClick();
            return;
        }
        CloseBubbles();
        puzzleScrollView.SetCenterChild(pictures.IndexOf(tap.Picture));
    }

    private void OnActivity(PuzzleOpenOrCloseEvent _)
    {
        if (Activities.IsPuzzleActive())
            RefreshProgress();
        else
            Close();
    }

    // The last piece of a picture is celebrated when the board has closed.
    private void OnProgress(PuzzleDataRefreshEvent _) => CoinCount.Text = CountText.Of(Player.PuzzleCoin);

    private void OnCoins(UpdateStatusCount _) => CoinCount.Text = CountText.Of(Player.PuzzleCoin);

    /// <summary>The board has locked the screen for what comes now.</summary>
    private void OnHidePlay(JigsawPuzzleButtonHide _)
    {
        locksInput = true;
        LockedBtn.SetActive(false);
        UnlockedBtn.SetActive(false);
    }

    private void OnFinished(FinishLightEffectComplete _) => RefreshWithAnimation();
}
