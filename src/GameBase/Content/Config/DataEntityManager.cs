namespace Quorvel.Config;

/// <summary>
/// The configuration tables and the localized texts, read when first asked for and again when the start-up has fetched new content.
/// A table that is missing is an empty one. Rows and lists belong to the tables: callers may keep them and change nothing.
/// </summary>
public sealed partial class DataEntityManager : SimpleSingleton<DataEntityManager>
{
    /// <summary>Reads all tables anew, and now the stories' names too. The texts of the open story stay.</summary>
    public void Reload()
    {
        Init();
        AddTexts("Config/LocalizationBook/Localization_Book");
    }

    protected override void Init()
    {
        base.Init();
        LoadTexts();
        keyValues = Index(Load<EntityKeyValue>("Config/Core/KeyValue_Core").DataList, static row => row.Key);
        LoadStore();
        LoadTasks();
        LoadActivities();
        LoadUserImages();
    }

    private static T Load<T>(string path) where T : EngineObject, new() => ResourcesAsset.Load<T>(path) ?? new T();

    /// <summary>In the table's order; of rows with one key the last counts.</summary>
    private static Dictionary<TKey, TRow> Index<TKey, TRow>(IEnumerable<TRow> rows, Func<TRow, TKey> keyOf) where TKey : notnull
    {
        var index = new Dictionary<TKey, TRow>();
        foreach (var row in rows)
            index[keyOf(row)] = row;
        return index;
    }
}
