using System.Numerics;

namespace Quorvel.UI;

public enum ProgressPackBarCellState
{
    Normal,
    CanClaim,
    Claimed,
}

/// <summary>A step on the way.</summary>
public sealed class UIProgressPackBarCell : Component
{
    private const float SelectedScale = 1.3f, ScaleSeconds = 0.1f;

    [Field] private SceneObject NormalState = null!, CanClaimState = null!, ClaimedState = null!;

    /// <summary>From 0.</summary>
    [Field] private int CellIndex;

    [Field] private Button CellBtn = null!;

    /// <summary>The way to this step.</summary>
    [Field] private SceneObject ProgressBar = null!;

    public ProgressPackBarCellState CurrentState { get; private set; }

    public void ChangeState(ProgressPackBarCellState state)
    {
        CurrentState = state;
        NormalState.SetActive(state == ProgressPackBarCellState.Normal);
        CanClaimState.SetActive(state == ProgressPackBarCellState.CanClaim);
        ClaimedState.SetActive(state == ProgressPackBarCellState.Claimed);
        ProgressBar.SetActive(state != ProgressPackBarCellState.Normal);
    }

    public void OnClickCell() => TamberEventManager.Raise(new SelectLimitedProgressPackBarCellEvent(CellIndex));

    protected override void OnCreate() => CellBtn.Clicked.AddListener(OnClickCell);

    protected override void OnEnable() => this.Listen<SelectLimitedProgressPackBarCellEvent>(OnSelected);

    private void OnSelected(SelectLimitedProgressPackBarCellEvent choice) =>
        CellBtn.Object.ScaleTo(choice.Index == CellIndex ? SelectedScale : 1, ScaleSeconds).Ease(Ease.Linear).OwnedBy(this);
}

/// <summary>Something that a step brings.</summary>
public sealed class UIProgressPackRewardCell : Component
{
    private const float SmallScale = 0.7f;

    [Field] private Image ItemIcon = null!;
    [Field] private Label countText = null!;

    /// <summary>Holds a frame for the player's picture.</summary>
    [Field] private SceneObject FrameNode = null!;

    /// <param name="count">Of a frame its number; 0 for things that aren't counted.</param>
    public void SetItem(Sprite? sprite, int count, bool isAvatarFrame)
    {
        FrameNode.SetActive(isAvatarFrame);
        ItemIcon.Object.SetActive(!isAvatarFrame);
        countText.Text = isAvatarFrame || count == 0 ? "" : CountText.Times(count);
        if (isAvatarFrame)
        {
            ProfilePictures.PutFrame(FrameNode, count)?.SetUnlockState();
            return;
        }
        ItemIcon.Sprite = sprite;
        ItemIcon.Object.LocalScale = new Vector2(count == 0 ? SmallScale : 1);
    }
}
