/// <summary>"*StartShowAppearance" to "*EndShowAppearance": shows a character in a certain look for a while.</summary>
public sealed class LineGroupShowAppearance(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupShowAppearance;

    public string CharName { get; set; } = "";

    public AppearanceParams Look { get; set; } = new();

    /// <summary>The first child is the statement that opens the block; it shows the look.</summary>
    public override void Execute()
    {
        DisplayManager.CharManager.CacheAppearance(CharName);
        base.Execute();
    }

    public override void PreExitGroup()
    {
        DisplayManager.ClearTapAction();
        DisplayManager.EndShowAppearance(this, EndExecute);
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.TakeStage();

    /// <summary>Whoever spoke meanwhile goes, too, and whatever was written.</summary>
    public override void CloseOnScreen(FastCompleteResourceCache screen)
    {
        screen.Clear();
        screen.TakeStage();
    }

    public override void FastComplete()
    {
        DisplayManager.CharManager.CacheAppearance(CharName);
        base.FastComplete();
    }

    public override void FastCompleteWithOption(IReadOnlyList<object> param) => FastComplete();

    public override bool FastPreExitGroup()
    {
        DisplayManager.InstantEndShowAppearance(this);
        return true;
    }

    public override void OrganizeGroup() => OrganizeLogic();

    public override void OrganizeLogic() => LineChildrenLogic = [.. LineChildren.Where(child => child is not LineShowAppearance)];
}
