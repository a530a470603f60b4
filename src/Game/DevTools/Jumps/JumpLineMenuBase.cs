using Quorvel;

/// <summary>
/// Lists the chapter, a page for each block that was gone into. Whoever picks a node reads on there: what lies before is replayed silently.
/// </summary>
public abstract class JumpLineMenuBase : Component
{
    private const string NoNumber = "Input is an invalid entry, only integers allowed";

    [Field] protected TextInput searchText = null!;
    [Field] protected Button goOutGroupBtn = null!;
    [Field] protected Button goInGroupBtn = null!;
    [Field] protected JumpLinePage jumpLinePagePrefab = null!;

    protected readonly List<JumpLinePage> pages = [];

    private JumpMenuSearchLineAssistant search = new([]);
    private int curPage, searchIndex = -1;

    /// <summary>The blocks that were gone into.</summary>
    public List<LineComponent> Route { get; } = [];

    public LineComponent? CurLine { get; protected set; }

    protected abstract SceneObject PageRoot { get; }

    private JumpLinePage Page => pages[curPage];

    public virtual void Refresh()
    {
        goOutGroupBtn.Object.SetActive(false);
        goInGroupBtn.Object.SetActive(false);
        curPage = 0;
        TakePage();
        Fill(ANTLRManager.GetRootLineGroupStory()?.LineChildrenLogic ?? []);
        OpenPage(0);
    }

    public void OpenPage(int index)
    {
        for (var i = 0; i < pages.Count; i++)
            if (i != index)
                pages[i].CloseView();
        pages[index].Refresh();
    }

    /// <param name="curLine">Null when a page closes.</param>
    public virtual void OnClickLineBtn(LineComponent? curLine)
    {
        goInGroupBtn.Object.SetActive(curLine is LineGroup { LineChildrenLogic.Count: > 0 });
        if (curLine is not null)
            CurLine = curLine;
    }

    public void RefreshBtn() => goOutGroupBtn.Object.SetActive(curPage > 0);

    public void OnClickGoInGroupBtn()
    {
        if (Page.curLine is not LineGroup group)
            return;
        LeavePage();
        // A choice is passed with the option that was opened.
        Route.Add(group);
        curPage++;
        TakePage();
        Fill(group.LineChildrenLogic);
        Page.Refresh();
        RefreshBtn();
    }

    public void OnClickGoOutGroupBtn()
    {
        if (curPage == 0)
            return;
        LeavePage();
        CurLine = Route[^1];
        Route.RemoveAt(Route.Count - 1);
        curPage--;
        search = new JumpMenuSearchLineAssistant(Page.Lines);
        Page.Refresh();
        RefreshBtn();
    }

    /// <summary>The route stays as it is: the next jump begins from the same page.</summary>
    public virtual void OnClickConfirmBtn()
    {
        // Who has gone into a block and picked nothing there reads from the block on.
        var isPicked = CurLine is not null && !Route.Contains(CurLine);
        StoryDirector.Instance.FastCompleteByMD5(ChapterRoutes.ThroughOpening(isPicked ? [.. Route, CurLine!] : [.. Route]));
    }

    /// <summary>The next match after the last one; a new word is looked for from the reader's place on.</summary>
    public void OnClickConfirmSearchBtn()
    {
        RecoverHighlightMenuPosition(searchIndex);
        if (searchText.Text.Length == 0)
            return;
        searchIndex = search.GetNextIndexOfSearchText(searchText.Text, Page.curProgressIndex);
        HighlightMenuPosition(searchIndex);
        RelocateMenuPosition(searchIndex);
    }

    public void HighlightMenuPosition(int index)
    {
        if (index >= 0)
            Page.HighlightMenuPosition(index);
    }

    public void RecoverHighlightMenuPosition(int index)
    {
        if (index >= 0)
            Page.RecoverHighlightMenuPosition(index);
    }

    public void RelocateMenuPosition(int index) => Page.RelocateMenuPosition(index);

    public void DebugLog() { }

    internal static bool TryReadNumber(string text, out int number)
    {
        if (int.TryParse(text, System.Globalization.NumberStyles.Integer, System.Globalization.CultureInfo.InvariantCulture, out number))
            return true;
        LogUtil.Error(NoNumber);
        return false;
    }

    private void TakePage()
    {
        if (curPage < pages.Count)
            return;
        var page = jumpLinePagePrefab.Object.Instantiate(PageRoot);
        page.SetActive(true);
        pages.Add(page.Get<JumpLinePage>()!);
    }

    /// <summary>Each page is searched for itself.</summary>
    private void LeavePage()
    {
        RecoverHighlightMenuPosition(searchIndex);
        searchIndex = -1;
        Page.CloseView();
    }

    private void Fill(List<LineComponent> lines)
    {
        Page.InitScrollView(this, lines);
        searchIndex = -1;
        search = new JumpMenuSearchLineAssistant(lines);
    }
}
