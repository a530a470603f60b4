using System.Collections;
using System.Numerics;
using Quorvel.Config;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The pictures of the jigsaw side by side, and gifts for those that are complete.</summary>
public sealed class UIPopPuzzleMain : UIOrvaneAnimView, IPointerDown
{
    private const float BarSeconds = 1.5f;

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

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private UIMainPuzzleCell Current => pictures[puzzleScrollView.CenterIndex];

    public override void Show()
    {
        base.Show();
        var done = Player.GetCompletePuzzlePictureCount();
        Layout.RebuildNow(MainPictureScrollList);
        puzzleScrollView.SetCenterChild(Math.Min(done, pictures.Count - 1));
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

    public void OnJigsawPuzzleButtonClick()
    {
        if (Current.IsLocked)
            UITipCache.Instance.AddTipsDict("JIGSAW_LOCK_TIP");
        else if (!Current.IsComplete && WindowManager.Instance?.LoadPanel<UIPopPuzzleView>("UIPopPuzzle") is { } board)
        {
            board.Refresh(Current.PuzzleName);
            board.Open();
        }
    }

    public void OnWarningClick()
    {
        CloseBubbles();
        ContentWarning.Open();
    }

    /// <summary>A press beside them closes whatever explains something.</summary>
    public void OnPointerDown(PointerEvent pointer)
    {
        ContentWarning.Close();
        CloseBubbles();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ProgressPointPrefab.Object.SetActive(false);
        MainPicturePrefab.Object.SetActive(false);
        foreach (var row in DataEntityManager.Instance.JigsawPicture)
        {
            var picture = MainPicturePrefab.Instantiate(MainPictureScrollList);
            picture.Object.SetActive(true);
            picture.Init(row, OnPicture);
            pictures.Add(picture);
        }
        puzzleScrollView.OnCenterChildrenChanged += RefreshPicture;
    }

    protected override void OnEnable()
    {
        TamberEventManager.AddListener<PuzzleOpenOrCloseEvent>(OnActivity);
        TamberEventManager.AddListener<PuzzleDataRefreshEvent>(OnProgress);
        TamberEventManager.AddListener<JigsawPuzzlePictureFinish>(OnFinish);
        TamberEventManager.AddListener<UpdateStatusCount>(OnCoins);
    }

    protected override void OnDisable()
    {
        TamberEventManager.RemoveListener<PuzzleOpenOrCloseEvent>(OnActivity);
        TamberEventManager.RemoveListener<PuzzleDataRefreshEvent>(OnProgress);
        TamberEventManager.RemoveListener<JigsawPuzzlePictureFinish>(OnFinish);
        TamberEventManager.RemoveListener<UpdateStatusCount>(OnCoins);
    }

    private float ShareOfPictures() => (float)Player.GetCompletePuzzlePictureCount() / pictures.Count;

    private void CloseBubbles() => points.ForEach(static point => point.ClosePreview());

    private void RefreshPicture()
    {
        pictures.ForEach(static picture => picture.Refresh());
        LockedBtn.SetActive(Current.IsLocked);
        UnlockedBtn.SetActive(!Current.IsLocked && !Current.IsComplete);
        StoryArea.SetActive(Current.IsComplete);
        StoryText.text = Current.StoryId;
        CoinCount.Text = Player.PuzzleCoin.ToString();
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
            point.Show(i, row.RewardPoints[i], row.Rewards[i], isLast: i == row.RewardPoints.Count - 1, CloseBubbles);
            points.Add(point);
        }
    }

    /// <summary>A tap on a picture beside the middle brings it there.</summary>
    private void OnPicture(UIMainPuzzleCell picture)
    {
        if (picture == Current)
            OnJigsawPuzzleButtonClick();
        else
            puzzleScrollView.SetCenterChild(pictures.IndexOf(picture));
    }

    /// <summary>The light over the new picture, then its story, then the way to the next gift.</summary>
    private IEnumerator ShowFinished(UIMainPuzzleCell picture)
    {
        UnlockedBtn.SetActive(false);
        yield return Wait.Seconds(0.5f);
        picture.Shine();
        yield return Wait.Seconds(1);
        RefreshPicture();
        ProgressCompleteBar.FillTo(ShareOfPictures(), BarSeconds).OwnedBy(this);
        yield return Wait.Seconds(BarSeconds);
        RefreshPoints();
    }

    private void OnActivity(PuzzleOpenOrCloseEvent _)
    {
        if (Activities.IsPuzzleActive())
            RefreshProgress();
        else
            Close();
    }

    // The last piece of a picture is celebrated when the board has closed.
    private void OnProgress(PuzzleDataRefreshEvent _) => CoinCount.Text = Player.PuzzleCoin.ToString();

    private void OnCoins(UpdateStatusCount _) => CoinCount.Text = Player.PuzzleCoin.ToString();

    private void OnFinish(JigsawPuzzlePictureFinish finish)
    {
        if (pictures.Find(picture => picture.PuzzleName == finish.CurPuzzleName) is { } picture)
            StartRoutine(ShowFinished(picture));
    }
}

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

/// <summary>A gift for so many complete pictures. Before they are, a tap shows what is in it.</summary>
public sealed class UIPuzzleProgressPointCell : Component
{
    /// <summary>The last gift looks better than the others.</summary>
    [Field] private SceneObject YellowGift = null!, PinkGift = null!;

    [Field] private SceneObject ClaimedMark = null!, ClaimedPoint = null!, FxRoot = null!, Preview = null!;

    /// <summary>Hidden for what isn't in the gift.</summary>
    [Field] private SceneObject PreviewDiamond = null!, PreviewKey = null!;

    [Field] private Label PreviewDiamondCount = null!, PreviewKeyCount = null!, ProgressNumTxt = null!;

    private Action? closeOthers;
    private EntityActivityJigsawRewards.ItemData itemsData = null!;
    private int pointIndex, target;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private bool HasClaimed => Player.PuzzleEvent.RewardClaimedState?.GetValueOrDefault(pointIndex) == true;

    private bool CanClaim => Player.GetCompletePuzzlePictureCount() >= target;

    /// <param name="target">How many pictures it takes.</param>
    /// <param name="closeOthers">Only one preview is open at a time.</param>
    public void Show(int index, int target, EntityActivityJigsawRewards.ItemData items, bool isLast, Action closeOthers)
    {
        (pointIndex, this.target, itemsData, this.closeOthers) = (index, target, items, closeOthers);
        ProgressNumTxt.Text = target.ToString();
        YellowGift.SetActive(!isLast);
        PinkGift.SetActive(isLast);
        ShowCount(Item.Diamond, PreviewDiamond, PreviewDiamondCount);
        ShowCount(Item.Ticket, PreviewKey, PreviewKeyCount);
        Preview.SetActive(false);
        RefreshState();
    }

    public void ClosePreview() => Preview.SetActive(false);

    public void OnGiftClick()
    {
        if (!CanClaim)
        {
            var opens = !Preview.ActiveSelf;
            closeOthers?.Invoke();
            Preview.SetActive(opens);
            return;
        }
        if (HasClaimed)
            return;
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        var rewards = ActivitiesManager.GetItemGroup(itemsData.ItemId, itemsData.ItemCount);
        var index = pointIndex;
        ItemGrant.Give(rewards, $"{Player.PuzzleEventId}_gift_{index}", ItemSource.res_jigsaw_progressReward, () =>
        {
            Player.SetPuzzleRewardData(index);
            foreach (var reward in rewards)
                AnalyticsUtility.RewardGet("", nameof(ItemSource.res_jigsaw_progressReward), reward.ItemId, reward.ItemCount);
            UIPopCommonReward.PopReward(rewards, null, null);
            if (this.Alive())
                RefreshState();
        });
    }

    private void RefreshState()
    {
        ClaimedMark.SetActive(HasClaimed);
        ClaimedPoint.SetActive(CanClaim);
        FxRoot.SetActive(CanClaim && !HasClaimed);
    }

    private void ShowCount(Item item, SceneObject part, Label label)
    {
        var index = itemsData.ItemId.IndexOf((int)item);
        part.SetActive(index >= 0);
        if (index >= 0)
            label.Text = $"× {itemsData.ItemCount[index]}";
    }
}

/// <summary>A row that comes to rest with one of its cells in the middle, larger than the others.</summary>
public sealed class PuzzleScrollView : ScrollView
{
    private const float Rest = 0.5f;

    [Field] private float MoveToCenterSpeed = 10, CenterScale = 1, UnCenterScale = 0.8f;

    private bool isCentering;

    public int CenterIndex { get; private set; }

    /// <summary>Another cell came nearest to the middle.</summary>
    public event Action? OnCenterChildrenChanged;

    private List<SceneObject> Cells => [.. Content!.Object.Children.Where(static child => child.ActiveSelf)];

    public void SetCenterChild(int index)
    {
        isCentering = true;
        Choose(index);
    }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        isCentering = false;
        base.OnBeginDrag(pointer);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        base.OnDrag(pointer);
        var cells = Cells;
        Choose(Enumerable.Range(0, cells.Count).MinBy(i => Math.Abs(Distance(cells[i]))));
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        Stop();
        isCentering = true;
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        var cells = Cells;
        if (CenterIndex >= cells.Count)
            return;
        if (isCentering)
        {
            var way = Distance(cells[CenterIndex]);
            Content!.AnchoredPosition -= new Vector2(way * Math.Clamp(MoveToCenterSpeed * Time.Delta, 0, 1), 0);
            isCentering = Math.Abs(way) > Rest;
        }
        foreach (var cell in cells)
            cell.LocalScale = new Vector2(float.Lerp(CenterScale, UnCenterScale, Math.Min(1, Math.Abs(Distance(cell)) / cell.Box.Width)));
    }

    /// <summary>From the middle of the view, to the right.</summary>
    private float Distance(SceneObject cell) => cell.Box.AreaIn(Viewport).Center.X - Viewport.Area.Center.X;

    private void Choose(int index)
    {
        if (index == CenterIndex)
            return;
        CenterIndex = index;
        OnCenterChildrenChanged?.Invoke();
    }
}
