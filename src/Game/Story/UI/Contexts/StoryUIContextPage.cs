using Quorvel;

/// <summary>A page to read, whose lines come one by one before it shows.</summary>
public abstract class StoryUIContextPage : StoryUIContextDialogue
{
    private UIWrittenPage? page;

    protected abstract string Template { get; }

    public override Tween OnEnter(LineComponent line)
    {
        InitPage();
        return new Sequence().AppendInterval(SpecialContextSettings.Current.OpenDelay).AppendCallback(() => Shown?.Open());
    }

    public override void OnInstantEnter(LineComponent line)
    {
        InitPage();
        page?.Open();
    }

    public override Tween OnExit()
    {
        Shown?.Close();
        return new Sequence().Append(base.OnExit()).AppendInterval(page?.OutTime ?? 0);
    }

    public override void OnInstantExit()
    {
        base.OnInstantExit();
        Shown?.PostClose();
    }

    /// <summary>Ends the line when its text stands there; the last one when the page has been read.</summary>
    protected void AddLine(LineFullLine line)
    {
        Shown?.AddLine(line.GetDisplayText());
        if (Shown is not null && line.Parent?.LineChildren.LastOrDefault() == line)
            page!.EndArticle(line.EndExecute);
        else
            line.EndExecute();
    }

    protected void InstantAddLine(string text) => Shown?.AddLine(text);

    private UIWrittenPage? Shown => page.Alive() ? page : null;

    private void InitPage()
    {
        page = UIManager.LoadThemed<UIWrittenPage>(Template, UIInteractable);
        page?.Init();
    }
}
