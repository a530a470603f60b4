using System.Collections;
using System.Numerics;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>One picture in pieces: unlocked for puzzle coins, dragged to their places, and each with a gift.</summary>
public sealed class UIPopPuzzleView : UIOrvaneAnimView
{
    /// <summary>The tables give lengths in hundredths of 94 pixels.</summary>
    private const float TablePixels = 0.94f;

    private const float CompletionSeconds = 3.5f;

    /// <summary>Holds the pieces that wait.</summary>
    [Field] private SceneObject SmallPuzzleItemList = null!;

    [Field] private UIPuzzleCell SmallPuzzleItemPrefab = null!;
    [Field] private Puzzle_RewardPop RewardPop = null!;

    /// <summary>Gone once the picture is complete.</summary>
    [Field] private SceneObject TopBar = null!, PuzzlePartScrollView = null!, PuzzleShopIcon = null!;

    [Field] private SceneObject FxRoot = null!;

    /// <summary>Where the picture comes together.</summary>
    [Field] private UIRect PuzzleArea = null!;

    [Field] private UIPuzzleSlot SlotPrefab = null!;

    /// <summary>Lies over everything: pieces in the player's hand, and those that were dropped beside their place.</summary>
    [Field] private SceneObject LoosePieces = null!;

    [Field] private UITextLocalization shopCountDown = null!;
    [Field] private Label CoinCount = null!;

    private readonly Dictionary<int, UIPuzzleSlot> slots = [];
    private readonly List<UIPuzzleCell> cells = [];
    private EntityActivityJigsawPicture.Data picture = null!;
    private bool locksInput;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static DataEntityManager Tables => DataEntityManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private JigsawData Record
    {
        get
        {
            if (Player.GetPuzzleActivityDataByName(picture.PictureFileName) is null)
                Player.SaveNewPuzzleData(picture.PictureFileName);
            return Player.GetPuzzleActivityDataByName(picture.PictureFileName)!;
        }
    }

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        StartRoutine(Countdown.Run(static () => Activities.GetPuzzleEventLeftTime(), () => Activities.SetPuzzleEventLeftDayString(shopCountDown, false), Close));
    }

    /// <summary>Fills the board, also one that is filled already.</summary>
    public void Refresh(string puzzleName)
    {
        Clear();
        if (Tables.GetPuzzlePicture(puzzleName) is not { } row)
            return;
        picture = row;
        CoinCount.Text = CountText.Of(Player.PuzzleCoin);
        var record = Record;
        foreach (var piece in Tables.GetPuzzlePieces(puzzleName))
        {
            var isPlaced = record.CompletePartId?.Contains(piece.PositionIndex) == true;
            var sprite = ResourcesAsset.Load<Sprite>(row.JigsawPath + piece.JigsawIndex);
            var slot = SlotPrefab.Instantiate(PuzzleArea.Object);
            slot.Object.SetActive(true);
            slot.Object.Box.AnchoredPosition = PlaceOf(piece.PositionIndex);
            slot.Show(sprite, isPlaced);
            slots[piece.PositionIndex] = slot;
            if (isPlaced)
                continue;
            var cell = SmallPuzzleItemPrefab.Instantiate(SmallPuzzleItemList);
            cell.Object.SetActive(true);
            cell.SetPuzzleLockState(record.UnlockedPartId?.Contains(piece.PositionIndex) != true);
            cell.SetPuzzlePartParams(this, piece, row.Scale);
            cell.ReplaceSprite(sprite, (PuzzlePartShapeType)piece.ShapeType);
            cells.Add(cell);
        }
    }

    public void OnShopButtonClick() => WindowManager.Instance?.OpenPanel(nameof(UIPopPuzzleShop));

    internal void OnPuzzleUnlock(EntityActivityJigsawPiece.Data piece)
    {
        Player.SetPuzzleCoinData(piece.CostJigsawCoin, false, "", false);
        Player.SetPuzzleUnlockedData(picture.PictureFileName, [.. Record.UnlockedPartId ?? [], piece.PositionIndex]);
        TamberEventManager.Raise(new UpdateStatusCount(Item.JigsawCoin));
    }

    /// <summary>The piece follows the pointer, over everything else.</summary>
    internal void Lift(SceneObject piece, PointerEvent pointer)
    {
        piece.SetParent(LoosePieces);
        piece.Box.AnchoredPosition = LoosePieces.Box.FromScreen(pointer.Position);
    }

    /// <returns>False: the piece was dropped outside the frame and goes back to the others.</returns>
    internal bool Drop(UIPuzzleCell cell, PointerEvent pointer)
    {
        var place = PuzzleArea.FromScreen(pointer.Position);
        if (Vector2.Distance(place, PlaceOf(cell.Piece.PositionIndex)) <= picture.JigsawCheckRadius * TablePixels)
        {
            AurivoxAudioManager.Instance.PostUISfxPlay("SFX_JigSawCorrect");
            OnPuzzlePartComplete(cell);
            return true;
        }
        AurivoxAudioManager.Instance.PostUISfxPlay("SFX_JigSawError");
        return Math.Abs(place.X) <= picture.JigsawBorderOffsetX * TablePixels && Math.Abs(place.Y) <= picture.JigsawBorderOffsetY * TablePixels;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        foreach (var template in (Component[])[SlotPrefab, SmallPuzzleItemPrefab, RewardPop])
            template.Object.SetActive(false);
    }

    protected override void OnEnable()
    {
        this.Listen<PuzzleOpenOrCloseEvent>(OnActivity);
        this.Listen<UpdateStatusCount>(OnCoins);
    }

    protected override void OnDisable()
    {
        if (locksInput)
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        locksInput = false;
    }

    /// <summary>From the middle of the picture. Positions are counted from the upper left.</summary>
    private Vector2 PlaceOf(int position)
    {
        var (row, column) = Math.DivRem(position - 1, picture.Scale);
        var middle = (picture.Scale - 1) / 2f;
        return new Vector2(column - middle, middle - row) * (PuzzleArea.Width / picture.Scale);
    }

    private void Clear()
    {
        foreach (var slot in slots.Values)
            slot.Object.Destroy();
        foreach (var cell in cells)
            cell.Remove();
        slots.Clear();
        cells.Clear();
    }

    /// <summary>The piece counts as placed when its gift is there. Without an answer it waits with the others for the next try.</summary>
    private void OnPuzzlePartComplete(UIPuzzleCell cell)
    {
        var piece = cell.Piece;
        var name = picture.PictureFileName;
        slots[piece.PositionIndex].IsPlaced = true;
        cells.Remove(cell);
        cell.Remove();
        var rewards = ActivitiesManager.GetItemGroup(piece.RewardID, piece.RewardCount);
        Player.AddItems(rewards, false, $"{Player.PuzzleEventId}_{name}_{piece.PositionIndex}", (_, _, _) =>
        {
            if (Player.GetPuzzleActivityDataByName(name) is not { } record || record.CompletePartId?.Contains(piece.PositionIndex) == true)
                return;
            List<int> placed = [.. record.CompletePartId ?? [], piece.PositionIndex];
            var isComplete = placed.Count >= Tables.GetPuzzlePieces(name).Count;
            Player.SetPuzzleCompleteData(name, placed, piece.PositionIndex, Tables.GetPuzzlePicture(name)!.PictureId, piece.JigsawIndex, isComplete);
            foreach (var reward in rewards)
            {
                AnalyticsUtility.RewardGet("", nameof(ItemSource.res_jigsaw_piece), reward.ItemId, reward.ItemCount);
                TamberEventManager.Raise(new UpdateStatusCount((Item)reward.ItemId));
            }
            TamberEventManager.Raise(new PuzzleDataRefreshEvent());
            if (!this.Alive() || !Object.ActiveInHierarchy || picture.PictureFileName != name)
                return;
            ShowGift(piece.PositionIndex, rewards);
            if (isComplete)
                StartRoutine(Complete());
        }, () =>
        {
            if (this.Alive() && picture.PictureFileName == name)
                Refresh(name);
        }, ItemSource.res_jigsaw_piece, -1);
    }

    private void ShowGift(int position, List<ItemGroup> rewards)
    {
        var bubble = RewardPop.Instantiate(LoosePieces);
        bubble.Object.SetActive(true);
        bubble.Object.Box.AnchoredPosition = PuzzleArea.Object.Box.AreaIn(LoosePieces.Box).Center + PlaceOf(position);
        bubble.SetRewards(rewards);
        bubble.FadeIn();
    }

    private IEnumerator Complete()
    {
        TamberEventManager.Raise(FullScreenLock.LockWithoutUIEvent);
        locksInput = true;
        foreach (var part in (SceneObject[])[TopBar, PuzzlePartScrollView, PuzzleShopIcon])
            part.SetActive(false);
        FxRoot.SetActive(true);
        yield return Wait.RealSeconds(CompletionSeconds);
        var finish = new JigsawPuzzlePictureFinish(picture.PictureFileName);
        TamberEventManager.Raise(finish);
        locksInput = !finish.IsCelebrated;
        TamberEventManager.Raise(new PictureLockStateChange());
        Close();
    }

    private void OnActivity(PuzzleOpenOrCloseEvent _)
    {
        if (Activities.IsPuzzleActive())
            Refresh(picture.PictureFileName);
        else
            Close();
    }

    private void OnCoins(UpdateStatusCount _) => CoinCount.Text = CountText.Of(Player.PuzzleCoin);
}

/// <summary>The place of a piece: its shade, until the piece lies there.</summary>
public sealed class UIPuzzleSlot : Component
{
    [Field] private Image Shade = null!, Picture = null!;

    public bool IsPlaced
    {
        set => Picture.Object.SetActive(value);
    }

    public void Show(Sprite? sprite, bool isPlaced)
    {
        foreach (var image in (Image[])[Shade, Picture])
        {
            image.Sprite = sprite;
            image.SetNativeSize();
        }
        IsPlaced = isPlaced;
    }
}
