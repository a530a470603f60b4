/// <summary>"*AddComputerSearch" to "*RemoveComputerSearch".</summary>
public sealed class LineGroupComputerSearch(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupComputerSearch;

    /// <summary>Who searches.</summary>
    public string UserID { get; set; } = "";

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        screen.EmptyStage();
        screen.TurnToMiddle();
        screen.Open(this, OwnView.Mode | OwnView.Framing);
    }

    public override void PrepareResource() => DisplayManager.InstantDisplayComputerSearch(this);

    protected override void Open(Action onOpen) => DisplayManager.DisplayComputerSearch(this, onOpen);
}
