namespace Quorvel.Config;

/// <summary>A sheet of the configuration. Callers may keep its rows, also when newer ones have come.</summary>
public abstract class ConfigTable<TRow> : EngineObject
{
    [Field] public string ExcelName = "";
    [Field] public string SheetName = "";

    /// <summary>In the sheet's order.</summary>
    [Field] public List<TRow> DataList = [];
}
