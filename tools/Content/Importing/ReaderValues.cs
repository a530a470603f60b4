using System.Text.RegularExpressions;
using Fablet.Grammar;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>What the chapters remember of their readers, by name: courage, a key, a pet.</summary>
internal sealed partial class ReaderValues
{
    private const string NotInText = @"(?<![(|]\s*(?:Tip|Title)\s[^(|\n]*)";

    private readonly HashSet<string> known = [], settled = [], chosen = [], named = [];
    private readonly Dictionary<string, SortedSet<string>> words = [];

    public ReaderValues(IEnumerable<SourceFile> chapters)
    {
        foreach (var script in chapters.Select(static chapter => chapter.Text))
        {
            known.UnionWith(SetIn(script));
            settled.UnionWith(AskedIn(script).Concat(NamesOf(Owned(), script)).Concat(NamesOf(SettledValue(), script)));
            chosen.UnionWith(NamesOf(ChosenLook(), script));
            named.UnionWith(NamesOf(AskedName(), script));
            foreach (Match set in SetWord().Matches(script))
                AddWord(set.Groups["name"].Value, set.Groups["word"].Value);
            foreach (Match fold in Folded().Matches(script))
                foreach (Capture value in fold.Groups["value"].Captures)
                {
                    settled.Add(value.Value);
                    AddWord(fold.Groups["name"].Value, value.Value);
                }
        }
    }

    /// <summary>Whoever gets a name from the reader, also those who are never seen.</summary>
    public IEnumerable<string> Named => named;

    /// <summary>All that a chapter sets or adds to.</summary>
    public static IEnumerable<string> SetIn(string script) => NamesOf(SetValue(), script);

    /// <summary>All that the texts and conditions of a chapter ask for.</summary>
    public static IEnumerable<string> AskedIn(string script) => NamesOf(Placeholder(), script).Concat(NamesOf(Compared(), script));

    /// <summary>Whether some chapter sets or adds to it.</summary>
    public bool Has(string name) => known.Contains(name);

    /// <summary>Whether it has the name of what was picked, such as a pet's.</summary>
    public bool IsChosen(string name) => chosen.Contains(name);

    public bool IsNamed(string person) => named.Contains(person);

    /// <returns>What a statement compares and no chapter remembers.</returns>
    public IEnumerable<(Capture Place, string Advice)> FaultsOf(string statement)
    {
        var compared = Folded().Match(statement).Groups["value"].Captures.AsEnumerable();
        if (Condition().IsMatch(statement))
            compared = compared.Concat(Compared().Matches(statement).Select(static match => match.Groups["name"]));
        foreach (var value in compared)
            if (!Has(value.Value))
                yield return (value, $"No chapter sets or adds to {value.Value}.{Faults.Meant(value.Value, known)}");
        if (!Condition().IsMatch(statement))
            yield break;
        foreach (Match match in ComparedWord().Matches(statement))
            if (match.Groups["name"].Value is var name && match.Groups["word"] is var word && !IsChosen(name)
                && words.TryGetValue(name, out var possible) && !possible.Contains(word.Value))
                yield return (word, $"{name} is never {word.Value}, only {string.Join(", ", possible)}.");
        foreach (Match match in Owned().Matches(statement))
            if (match.Groups["name"] is var thing && !Has(thing.Value))
                yield return (thing, $"No reader ever gets {thing.Value}: \"*GainItem {thing.Value}\" would give it.{Faults.Meant(thing.Value, known)}");
    }

    /// <returns>What a text shows and no chapter remembers.</returns>
    public IEnumerable<(Capture Place, string Advice)> FaultsOfText(string text) =>
        from match in text.Contains("${") ? Placeholder().Matches(text).AsEnumerable() : []
        let name = match.Groups["name"]
        where !ChapterPeople.IsAbout(name.Value) && !Has(name.Value)
        select ((Capture)name, $"Nothing is called {name.Value}: the text would have a gap here.");

    /// <returns>A value that is only added to and looks like another: a later chapter may ask for it.</returns>
    public IEnumerable<(Capture Place, string Advice)> DoubtsOf(string statement)
    {
        if (AddedValue().Match(statement).Groups["name"] is { Success: true } added && !settled.Contains(added.Value)
            && Spelling.Closest(added.Value, settled) is { } meant)
            yield return (added, $"No chapter sets {added.Value} or asks for it. Did you mean {meant}? A new value begins with \"*SetAttribute {added.Value} 0\".");
    }

    private static IEnumerable<string> NamesOf(Regex pattern, string script) => pattern.Matches(script).Select(static match => match.Groups["name"].Value);

    private void AddWord(string name, string word)
    {
        if (!words.TryGetValue(name, out var others))
            words[name] = others = new SortedSet<string>(StringComparer.Ordinal);
        others.Add(word);
    }

    [GeneratedRegex(@"^[ \t]*\*(?:(?:Set|Add|Sub)Attribute|StartLookChoice|GainItem|FoldAttributes\b[^\]\n]*\])\s+(?<name>[\w.-]+)", RegexOptions.Multiline)]
    private static partial Regex SetValue();

    [GeneratedRegex(@"^[ \t]*\*(?:SetAttribute|StartLookChoice|GainItem|FoldAttributes\b[^\]\n]*\])\s+(?<name>[\w.-]+)", RegexOptions.Multiline)]
    private static partial Regex SettledValue();

    [GeneratedRegex(@"^\*(?:Add|Sub)Attribute\s+(?<name>[\w.-]+)")]
    private static partial Regex AddedValue();

    [GeneratedRegex(@"^[ \t]*\*StartLookChoice\s+(?<name>[\w.-]+)", RegexOptions.Multiline)]
    private static partial Regex ChosenLook();

    [GeneratedRegex(@"^[ \t]*\*(?:NameInput\s*\(\s*|StartNameInput\s+)(?<name>[\w.-]+)", RegexOptions.Multiline)]
    private static partial Regex AskedName();

    [GeneratedRegex(@"^[ \t]*\*SetAttribute\s+(?<name>[\w.-]+)\s+(?<word>[A-Za-z][\w.-]*)", RegexOptions.Multiline)]
    private static partial Regex SetWord();

    /// <summary>The values that are compared with each other, and the one that tells which has won.</summary>
    [GeneratedRegex(@"^[ \t]*\*FoldAttributes\b[^\[\n]*\[(?:\s*(?<value>[\w.-]+)\s*,?)*\]\s*(?<name>[\w.-]*)", RegexOptions.Multiline)]
    private static partial Regex Folded();

    [GeneratedRegex(@"\$\{(?<name>[^}]*)\}")]
    private static partial Regex Placeholder();

    /// <summary>Lines in which values are compared; elsewhere such signs belong to a text.</summary>
    [GeneratedRegex(@"^(?:\*(?:If|Else[Ii]f)\b|[A-N]\..*\()")]
    public static partial Regex Condition();

    /// <summary>In brackets: what an option says may hold such signs, too, and what it tells while it is locked.</summary>
    [GeneratedRegex(@"(?<!\b(?:Gender|Race)\s+|[\w.-])(?!(?:InventoryCount|IdeaBoardCount)\b)(?<name>[A-Za-z][\w.-]*)\s+(?:[<>]=?|==)\s(?<=\([^()\n]*)" + NotInText)]
    private static partial Regex Compared();

    [GeneratedRegex(@"(?<!\b(?:Gender|Race)\s+|[\w.-])(?<name>[A-Za-z][\w.-]*)\s+==\s+(?<=\([^()\n]*)" + NotInText + @"(?<word>[A-Za-z][\w.-]*)")]
    public static partial Regex ComparedWord();

    [GeneratedRegex(@"\bHasItem\s+(?<name>[\w.-]+)")]
    private static partial Regex Owned();
}
