/// <summary>What a script says of a TV picture. The last parameter of a name holds; characters add up.</summary>
public sealed class TVBroadcast
{
    private static readonly TVCharPosition[] Positions = [TVCharPosition.Middle, TVCharPosition.Left, TVCharPosition.Right];

    private readonly List<(string Name, string Value)> parameters;

    /// <param name="line">The statement that has these parameters.</param>
    public TVBroadcast(List<(string Name, string Value)> parameters, Line line)
    {
        this.parameters = parameters;
        foreach (var type in Values(CommandConstants.TYPE))
            ANTLRUtility.CheckName<SceneSwitchType>(line, type);
        foreach (var device in Values(CommandConstants.DEVICE))
            ANTLRUtility.CheckName<TVDevices>(line, device);
        SwitchType = Last<SceneSwitchType>(CommandConstants.TYPE) ?? SceneSwitchType.Direct;
        foreach (var value in Values(CommandConstants.CHAR))
        {
            if (AnalysisChar(value) is { } character)
                Characters.Add(character);
            else
                ScriptFaults.Report(line, "[LineTV] Char position is not exist! " + value,
                    $"Where does {value} stand? Add \"Left\", \"Middle\" or \"Right\".");
        }
    }

    public SceneSwitchType SwitchType { get; }

    public string Scene => Values(CommandConstants.SCENE).LastOrDefault("");

    public string Item => Values(CommandConstants.ITEM).LastOrDefault("");

    public List<TVCharacter> Characters { get; } = [];

    /// <summary>Unknown words are passed over.</summary>
    public T? Last<T>(string name) where T : struct, Enum =>
        Values(name).Select(ANTLRUtility.ReadName<T>).LastOrDefault(value => value is not null);

    /// <summary>The parameters as a script has them.</summary>
    public override string ToString()
    {
        var written = parameters.Select(static parameter =>
            parameter.Name == CommandConstants.CHAR && AnalysisChar(parameter.Value) is { } character
                ? $"{parameter.Name} {character.charName} {character.charPosition}"
                : $"{parameter.Name} {parameter.Value}");
        return parameters.Count == 0 ? "" : $"({string.Join('|', written)})";
    }

    // "Anna Left" comes without the blank.
    private static TVCharacter? AnalysisChar(string value)
    {
        foreach (var position in Positions)
        {
            if (value.EndsWith(position.ToString(), StringComparison.Ordinal))
                return new TVCharacter { charName = value[..^position.ToString().Length], charPosition = position };
        }
        return null;
    }

    private IEnumerable<string> Values(string name) =>
        parameters.Where(parameter => parameter.Name == name).Select(parameter => parameter.Value);
}
