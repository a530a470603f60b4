/// <summary>Changes how the screen of a phone presents the other one: by name, as unknown, or with another picture.</summary>
public abstract class LineChangeShowType<T>(string keyPrefix) : Line where T : struct, Enum
{
    private string command = "";

    public T ShowType { get; private set; }

    /// <summary>Empty for the character's own.</summary>
    public string Avatar { get; private set; } = "";

    public string DisplayName => Localization.Text(keyPrefix);

    public string DisplayNameKey_ID => Localization.Key(keyPrefix);

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public override void Execute()
    {
        Change();
        EndExecute();
    }

    public override void PrepareResource() => Change();

    public override string ToString()
    {
        var parameters = new LineParamsFormatter();
        parameters.Append(CommandConstants.TYPE, ShowType.ToString());
        parameters.CheckEmptyNullAppend(CommandConstants.NAME, DisplayName);
        return $"*{command} {parameters.OutputUsingFormat("(", "|", ")")}{ANTLRUtility.KeyIDMark(DisplayNameKey_ID)}";
    }

    public override string ToString(string keyID) =>
        $"*{command} {ANTLRUtility.ConvertToMinifiedParams(Params, CommandConstants.NAME, DisplayNameKey_ID)}";

    protected abstract void Change();

    protected void Read(string command, OrderedDictionary<string, string> parameters, T unset)
    {
        this.command = command;
        Params = parameters;
        (ShowType, Avatar) = ANTLRUtility.ReadShowType(this, parameters, unset);
        if (parameters.TryGetValue(CommandConstants.NAME, out var name))
            Localization.Add(keyPrefix, name);
    }
}
