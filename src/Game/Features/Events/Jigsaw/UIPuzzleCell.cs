using System.Numerics;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>How a piece stands out of its square, by which it lies lower among those that wait.</summary>
public enum PuzzlePartShapeType
{
    Normal,
    ExtraTop,
    ExtraBottom,
}

/// <summary>A piece among those that wait. While the piece is on the board, its place here is closed.</summary>
public sealed class UIPuzzleCell : Component
{
    [Field] private Image UnlockImage = null!, LockImage = null!;
    [Field] private Label CoinText = null!;

    /// <summary>What is dragged.</summary>
    [Field] private PuzzleDrag UnlockPuzzle = null!;

    [Field] private SceneObject LockPuzzle = null!;

    private UIPopPuzzleView board = null!;
    private float smallScale;

    internal EntityActivityJigsawPiece.Data Piece { get; private set; } = null!;

    /// <param name="scale">Pieces along a side of the picture.</param>
    internal void SetPuzzlePartParams(UIPopPuzzleView board, EntityActivityJigsawPiece.Data piece, int scale)
    {
        (this.board, Piece) = (board, piece);
        smallScale = scale switch { 2 => 0.4f, 3 => 0.6f, 4 => 0.8f, _ => 1 };
        CoinText.Text = piece.CostJigsawCoin.ToString();
        UnlockPuzzle.Cell = this;
    }

    public void ReplaceSprite(Sprite? sprite, PuzzlePartShapeType shape)
    {
        foreach (var image in (Image[])[UnlockImage, LockImage])
        {
            image.Sprite = sprite;
            image.SetNativeSize();
            image.Object.LocalScale = new Vector2(smallScale);
        }
        if (shape == PuzzlePartShapeType.Normal)
            return;
        var place = new Vector2(0, shape == PuzzlePartShapeType.ExtraTop ? -27 : -93);
        LockImage.Object.Box.AnchoredPosition = UnlockPuzzle.Object.Box.AnchoredPosition = UnlockPuzzle.Home = place;
    }

    public void SetPuzzleLockState(bool isLocked)
    {
        UnlockPuzzle.Object.SetActive(!isLocked);
        LockPuzzle.SetActive(isLocked);
    }

    public void OnLockPuzzleClick()
    {
        if (UIPopCommonWarningMin.CreateView("JIGSAW_BUY_CONTENT", "JIGSAW_BUY_TITLE", "JIGSAW_BUY_OK", "JIGSAW_BUY_NO", bSingleButton: false) is not { } question)
            return;
        question.RegisterButton(Unlock, null);
        question.Open();
    }

    internal void OnUnlockPuzzleDown(PointerEvent pointer)
    {
        board.Lift(UnlockPuzzle.Object, pointer);
        if (!Object.ActiveSelf)
            return;
        UnlockImage.Object.LocalScale = Vector2.One;
        Object.SetActive(false);
        TamberEventManager.Raise(new PuzzleOutFrameEvent(Object.SiblingIndex));
    }

    internal void OnUnlockPuzzlePressEnd(PointerEvent pointer)
    {
        if (board.Drop(this, pointer))
            return;
        UnlockPuzzle.Object.SetParent(Object);
        UnlockPuzzle.Object.Box.AnchoredPosition = UnlockPuzzle.Home;
        UnlockImage.Object.LocalScale = new Vector2(smallScale);
        Object.SetActive(true);
        TamberEventManager.Raise(new PuzzleInFrameEvent(Object.SiblingIndex));
    }

    /// <summary>Takes the cell away with its piece, wherever the piece is.</summary>
    internal void Remove()
    {
        UnlockPuzzle.Object.Destroy();
        Object.Destroy();
    }

    private void Unlock()
    {
        // The board may have been filled anew while the question was open.
        if (!this.Alive() || !LockPuzzle.ActiveSelf)
            return;
        if (PlayerDataManager.Instance.PuzzleCoin < Piece.CostJigsawCoin)
        {
            UITipCache.Instance.AddTipsDict("JIGSAW_COIN_NOT_ENOUGH_TIP");
            return;
        }
        AurivoxAudioManager.Instance.PostUISfxPlay("SFX_JigSawUnlock");
        board.OnPuzzleUnlock(Piece);
        SetPuzzleLockState(false);
    }
}

/// <summary>A piece that can be dragged. A drag along the row of pieces scrolls the row instead.</summary>
public sealed class PuzzleDrag : Component, IPointerBeginDrag, IPointerDrag, IPointerEndDrag
{
    internal UIPuzzleCell Cell { get; set; } = null!;

    /// <summary>The place of the piece in its cell.</summary>
    internal Vector2 Home { get; set; }

    public void OnBeginDrag(PointerEvent pointer)
    {
        var way = pointer.Position - pointer.PressPosition;
        if (Object.GetInParents<ScrollView>() is { } row && Math.Abs(way.X) > 2 * Math.Abs(way.Y))
        {
            pointer.Dragged = row.Object;
            row.OnPotentialDrag(pointer);
            row.OnBeginDrag(pointer);
        }
        else
            Cell.OnUnlockPuzzleDown(pointer);
    }

    public void OnDrag(PointerEvent pointer) => Cell.OnUnlockPuzzleDown(pointer);

    public void OnEndDrag(PointerEvent pointer) => Cell.OnUnlockPuzzlePressEnd(pointer);

    protected override void OnCreate() => Home = Object.Box.AnchoredPosition;
}
