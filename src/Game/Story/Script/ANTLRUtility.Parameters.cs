using System.Globalization;
using Antlr4.Runtime;
using Antlr4.Runtime.Tree;
using Fablet.Grammar;

// What statement classes share when they read and write their parameters.
public static partial class ANTLRUtility
{
    private static readonly string[] Currencies = [CommandConstants.DIAMOND, CommandConstants.TICKET, CommandConstants.COIN];

    /// <summary>Empty for a statement without parameters. Names keep the blanks between their words.</summary>
    public static OrderedDictionary<string, string> ReadParams(ParserRuleContext? node) =>
        node is null ? [] : BarSeparatedToParamDict(TextOf(node));

    /// <param name="valueOf">What to write for a parameter, by name and value.</param>
    public static string ConvertLineParamDictionaryToString(
        IReadOnlyCollection<KeyValuePair<string, string>> parameters, Func<string, string, string> valueOf) =>
        ConvertLineParamDictionaryToString(
            [.. parameters.Select(pair => KeyValuePair.Create(pair.Key, valueOf(pair.Key, pair.Value)))]);

    /// <summary>Writes a text parameter as its key id, all others as they are.</summary>
    public static string ConvertToMinifiedParams(
        IReadOnlyCollection<KeyValuePair<string, string>> parameters, string textParam, string keyID) =>
        ConvertLineParamDictionaryToString(parameters, (name, value) => name == textParam ? keyID : value);

    /// <summary>How a statement names the translations of its texts; empty when it has none.</summary>
    public static string KeyIDMark(params IReadOnlyList<string> ids) => ids[0] == "" ? "" : $" <#{string.Join(',', ids)}>";

    /// <summary>A member of an enumeration by its exact name; null for any other word.</summary>
    public static T? ReadName<T>(string? word) where T : struct, Enum =>
        // Enum.TryParse also takes numbers and lists.
        Enum.TryParse(word, out T member) && Enum.GetName(member) == word ? member : null;

    /// <summary>Tells a writer which words there are.</summary>
    public static string NoMemberOf<T>(string word) where T : struct, Enum =>
        $"\"{word}\" is none of {string.Join(", ", Enum.GetNames<T>())}.";

    /// <summary>Tells a writer of a word that the parameter doesn't know: the line does without it.</summary>
    /// <param name="word">Null or empty when the script doesn't say.</param>
    public static void CheckName<T>(Line line, string? word) where T : struct, Enum
    {
        if (!string.IsNullOrEmpty(word) && ReadName<T>(word) is null)
            ScriptFaults.Report(line, $"[Script] {word} is no {typeof(T).Name}", NoMemberOf<T>(word));
    }

    /// <summary>For parameters that take any word and know some: tells a writer of one that is nearly such a word.</summary>
    public static void CheckSpelling(Line line, string? word, params string[] known)
    {
        if (!string.IsNullOrEmpty(word) && !known.Contains(word) && Spelling.Closest(word, known) is { } meant)
            ScriptFaults.Report(line, $"[Script] {word} is no {meant}", $"\"{word}\" changes nothing here. Did you mean \"{meant}\"?");
    }

    /// <summary>What a picture costs: "Diamond 5", whose blank is gone by now.</summary>
    public static bool TryReadPrice(Line line, string price, out string currency, out int amount)
    {
        currency = Array.Find(Currencies, word => price.StartsWith(word, StringComparison.Ordinal)) ?? "";
        if (int.TryParse(price.AsSpan(currency.Length), CultureInfo.InvariantCulture, out amount) && amount >= 0 && currency != "")
            return true;
        (currency, amount) = ("", 0);
        ScriptFaults.Report(line, "[SendImage] error cost type!! " + price,
            $"\"{price}\" is no price. Write it as \"Cost Diamond 5\".");
        return false;
    }

    /// <summary>Whose choices the name of a picture follows.</summary>
    public static CrossType ReadCrossType(OrderedDictionary<string, string> parameters) =>
        ReadName<CrossType>(parameters.GetValueOrDefault(CommandConstants.TYPE)) ?? CrossType.Empty;

    /// <summary>How a phone shows the other one, and the picture in place of their own: "Custom_anna_02" names both.</summary>
    public static (T ShowType, string Avatar) ReadShowType<T>(Line line, OrderedDictionary<string, string> parameters, T unset)
        where T : struct, Enum
    {
        var type = parameters.GetValueOrDefault(CommandConstants.TYPE, "");
        var name = IsCustom(type) ? CommandConstants.CUSTOM : type;
        CheckName<T>(line, name);
        return (ReadName<T>(name) ?? unset, CustomAvatarIn(type));
    }

    public static bool IsCustom(string type) => type.StartsWith(CommandConstants.CUSTOM, StringComparison.Ordinal);

    /// <summary>Empty when the type names no picture.</summary>
    public static string CustomAvatarIn(string type) =>
        IsCustom(type) && type != CommandConstants.CUSTOM ? type.Replace(CommandConstants.CUSTOM + "_", "") : "";

    private static string TextOf(IParseTree node) => node switch
    {
        FabletGrammar.NameContext name => ReadName(name),
        ParserRuleContext rule => string.Concat(rule.children.Select(TextOf)),
        _ => node.GetText(),
    };
}
