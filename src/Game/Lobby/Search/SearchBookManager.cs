using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>A story that a word leads to.</summary>
/// <param name="WordPos">Where the word stands in its text: earlier ones come first.</param>
public readonly record struct WordPriority(string StoryCode, int WordPos) : IComparable<WordPriority>
{
    public int CompareTo(WordPriority other) => WordPos.CompareTo(other.WordPos);
}

/// <summary>Finds stories by the words of their titles and tags, in every language. The catalogue is read anew after each change.</summary>
public sealed class SearchBookManager : SimpleSingleton<SearchBookManager>
{
    /// <summary>What French writes together with the word behind it.</summary>
    private static readonly string[] Elisions = ["l'", "d'", "qu'", "j'", "m'", "t'", "s'", "c'", "n'", "jusqu'", "lorsqu'", "puisqu'"];

    /// <summary>In the order in which the words were found. This order decides among equals.</summary>
    private readonly List<string> keys = [];

    private readonly Dictionary<string, List<WordPriority>> SearchKeyWord = [];

    /// <summary>First what bears the whole query as its name, then word by word: the same word, then words that begin with it.</summary>
    public List<string> SearchBook(string? searchWord)
    {
        EnsureIndex();
        var books = new List<string>();
        var query = Folded((searchWord ?? "").Trim());
        if (query.Length == 0)
            return books;
        Add(Joined(query));
        foreach (var word in Words(query).SelectMany(Forms))
        {
            Add(word);
            foreach (var key in keys)
                if (key.StartsWith(word, StringComparison.Ordinal))
                    Add(key);
        }
        return books;

        void Add(string key) => AddBooks(books, (SearchKeyWord.GetValueOrDefault(key) ?? []).Select(static entry => entry.StoryCode));
    }

    /// <summary>Adds the stories that aren't in the list yet, in their order.</summary>
    public static void AddBooks(List<string> books, IEnumerable<string> codes)
    {
        foreach (var code in codes)
            if (!books.Contains(code))
                books.Add(code);
    }

    public void EnsureIndex()
    {
        if (GameConfigManager.Instance.IsSearchBookIndexDirty)
            RebuildIndex();
    }

    public void RebuildIndex()
    {
        SearchKeyWord.Clear();
        keys.Clear();
        if (GameConfigManager.Instance.GetStoryDataList().Length == 0)
            return;
        InitDic();
        GameConfigManager.Instance.ClearSearchBookIndexDirty();
    }

    /// <summary>Adds the words of the catalogue as it is now.</summary>
    public void InitDic()
    {
        var catalogue = GameConfigManager.Instance;
        foreach (var code in catalogue.GetAllStoryCodes())
            AddTexts("FULLNAME_" + code, [code]);
        foreach (var tag in catalogue.GetStoryTags())
            if (tag?.Tag is { Length: > 0 } name && catalogue.GetStoryCodesWithTag(name) is { Count: > 0 } codes)
                AddTexts("Tag_" + name, codes);
        foreach (var entries in SearchKeyWord.Values)
            entries.Sort();
    }

    public void AddSearchKeyWord(string searchKey, WordPriority word)
    {
        if (!SearchKeyWord.TryGetValue(searchKey, out var entries))
        {
            SearchKeyWord[searchKey] = entries = [];
            keys.Add(searchKey);
        }
        var known = entries.FindIndex(other => other.StoryCode == word.StoryCode);
        if (known < 0)
            entries.Add(word);
        else if (word.WordPos < entries[known].WordPos)
            entries[known] = word;
    }

    /// <summary>Titles have the apostrophe of books, keyboards the straight one.</summary>
    private static string Folded(string text) => text.ToLowerInvariant().Replace('’', '\'');

    /// <summary>Who types quickly leaves the apostrophe out.</summary>
    private static string Joined(string text) => text.Replace("'", "");

    private static string[] Words(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>The word as it stands there, and without what was only written together with it.</summary>
    private static IEnumerable<string> Forms(string word)
    {
        var elided = Elisions.FirstOrDefault(start => word.StartsWith(start, StringComparison.Ordinal)) ?? "";
        return new[] { word, word[elided.Length..] }.Select(Joined).Where(static form => form.Length > 0).Distinct();
    }

    private void AddTexts(string textId, List<string> codes)
    {
        foreach (var text in DataEntityManager.Instance.GetAllTranslateText(textId) ?? [])
        {
            var name = Folded(text);
            foreach (var code in codes)
                AddSearchKeyWord(Joined(name), new WordPriority(code, 0));
            var words = Words(name);
            for (var i = 0; i < words.Length; i++)
                foreach (var form in Forms(words[i]))
                    foreach (var code in codes)
                        AddSearchKeyWord(form, new WordPriority(code, i));
        }
    }
}
