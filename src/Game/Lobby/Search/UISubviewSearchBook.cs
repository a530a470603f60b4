using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Opens the search.</summary>
public sealed class UISearchBar : Component
{
    public void OnSearchButton() => WindowManager.Instance?.LoadPage<UISubviewSearchBook>()?.Open();
}

/// <summary>Finds stories while the player types. Before that it shows what was looked for lately, and suggestions.</summary>
public sealed class UISubviewSearchBook : UIOrvaneAnimView
{
    private const string PopularKey = "SearchBookPopular";

    [Field] private TextInput SearchInput = null!;
    [Field] private UIRect Content = null!;
    [Field] private SceneObject SearchTip = null!, RecentTitle = null!, PopularTitle = null!;
    [Field] private UIKeyWordGroup RecentSearchGroup = null!, PopularGroup = null!;
    [Field] private UISearchResultBookGroup SearchResultGroup = null!;

    private string SearchWord = "";

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        RefreshSearchTipView();
        SearchInput.Activate();
    }

    public void OnKeyButton(string keyWord)
    {
        SearchInput.Text = keyWord;
        UserDataManager.Instance.AddSearchHistory(keyWord);
    }

    public void OnDeleteButton()
    {
        UserDataManager.Instance.ClearSearchHistory();
        RefreshSearchTipView();
    }

    public void OnSearchText()
    {
        SearchWord = SearchInput.Text;
        if (SearchWord.Trim().Length == 0)
            RefreshSearchTipView();
        else
            Search();
    }

    public void OnEndEditText()
    {
        OnSearchText();
        if (SearchWord.Trim().Length > 0)
            UserDataManager.Instance.AddSearchHistory(SearchWord.Trim());
    }

    protected override void OnEnable() => this.Listen<CloseSearchBookEvent>(OnCloseSearchBook);

    private void OnCloseSearchBook(CloseSearchBookEvent _) => Close();

    private void RefreshSearchTipView()
    {
        SearchTip.SetActive(true);
        SearchResultGroup.Object.SetActive(false);
        Fill(RecentTitle, RecentSearchGroup, UserDataManager.Instance.SearchHistory);
        var popular = DataEntityManager.Instance.GetKVStringArray(PopularKey);
        Fill(PopularTitle, PopularGroup, popular?.Select(static word => DataEntityManager.Instance.TranslateText(word)).ToList());
        Layout.RebuildNow(Content);
    }

    private void Fill(SceneObject title, UIKeyWordGroup group, IReadOnlyList<string>? words)
    {
        title.SetActive(words is { Count: > 0 });
        group.Object.SetActive(true);
        // The lines end where the group does, which has no width of its own yet.
        Layout.RebuildNow(Content);
        group.Init(words, OnKeyButton);
    }

    private void Search()
    {
        SearchTip.SetActive(false);
        SearchResultGroup.Object.SetActive(true);
        SearchResultGroup.Init(SearchBookManager.Instance.SearchBook(SearchWord));
        Content.AnchoredPosition = Content.AnchoredPosition with { Y = 0 };
        Layout.RebuildNow(Content);
    }
}

public sealed class UIKeyWordCell : Component
{
    [Field] public Label Text = null!;
    [Field] public Button Btn = null!;

    /// <summary>A longer word ends in dots.</summary>
    public void Show(string word, float maxWidth)
    {
        Text.Text = word;
        var size = Object.Get<LayoutElement>()!;
        size.PreferredWidth = -1;
        Layout.RebuildNow(Object);
        if (Object.Box.Width <= maxWidth)
            return;
        size.PreferredWidth = maxWidth;
        Layout.RebuildNow(Object);
    }
}

/// <summary>Words to tap, in as many lines as they need.</summary>
public sealed class UIKeyWordGroup : Component
{
    [Field] private List<HorizontalLayout> Lines = [];
    [Field] private List<UIKeyWordCell> Cells = [];

    private Action<string>? ButtonAction;

    public void Init(IReadOnlyList<string>? wordList, Action<string>? buttonAction)
    {
        ButtonAction = buttonAction;
        HideAll();
        Object.SetActive(wordList is { Count: > 0 });
        if (wordList is not { Count: > 0 })
            return;
        var (sides, spacing) = (Lines[0].Padding.X + Lines[0].Padding.Z, Lines[0].Spacing);
        var (line, used, onLine) = (0, sides, 0);
        Lines[0].Object.SetActive(true);
        for (var i = 0; i < wordList.Count; i++)
        {
            var cell = CellList.At(Cells, i);
            var word = wordList[i];
            cell.Show(word, Object.Box.Width - sides);
            cell.Btn.Clicked.RemoveAllListeners();
            cell.Btn.Clicked.AddListener(() => OnKeyButton(word));
            var width = cell.Object.Box.Width;
            if (used + width + spacing * onLine > Object.Box.Width)
            {
                line++;
                if (line == Lines.Count)
                {
                    Lines.Add(Lines[0].Instantiate(Lines[0].Object.Parent));
                    foreach (var copy in Lines[line].Object.Children.ToArray())
                        copy.Destroy();
                }
                Lines[line].Object.SetActive(true);
                (used, onLine) = (sides, 0);
            }
            cell.Object.SetParent(Lines[line].Object, keepWorldPlace: false);
            used += width + spacing * onLine;
            onLine++;
        }
        Layout.RebuildNow(Object);
    }

    public void OnKeyButton(string word) => ButtonAction?.Invoke(word);

    public void HideAll()
    {
        CellList.HideFrom(Cells, 0);
        CellList.HideFrom(Lines, 0);
    }
}
