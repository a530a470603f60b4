/// <summary>"*AddAnim" to "*RemoveAnim": an animated background.</summary>
public sealed class LineGroupAnim(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupAnim;

    public string Filename { get; set; } = "";

    /// <summary>How the picture follows the looks of the characters named here.</summary>
    public CrossType AnimType { get; set; }

    public string Name { get; set; } = "";

    public string Name2 { get; set; } = "";

    public bool NeedChange() => AnimType != CrossType.Empty;

    public bool NeedGenderChoose() => Director.NeedGenderChoose(AnimType);

    public string GetAnimName() => Name;

    public string GetAnimOtherName() => Name2;

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        screen.TakeStage();
        screen.Open(this, OwnView.None);
    }

    public override void PreExitGroup() => Close(EndExecute);

    public override void PrepareResource() => DisplayManager.InstantAddAnimBackground(this);

    protected override void Open(Action onOpen) => DisplayManager.AddAnimBackground(this, onOpen);

    protected override void Close(Action onClosed) => DisplayManager.RemoveAnimBackground(onClosed);
}
