using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.RegularExpressions;
using Quorvel.UserData;

/// <summary>Reads and writes the small text formats inside statements.</summary>
public static partial class ANTLRUtility
{
    private static readonly char[] Brackets = ['(', ')'];

    public static bool IsStart(Line line, [NotNullWhen(true)] out IStartEnd? lineStart)
    {
        lineStart = line is IStartEnd startEnd && startEnd.IsStart() ? startEnd : null;
        return lineStart is not null;
    }

    public static bool IsEnd(Line line, [NotNullWhen(true)] out IStartEnd? lineEnd)
    {
        lineEnd = line is IStartEnd startEnd && startEnd.IsEnd() ? startEnd : null;
        return lineEnd is not null;
    }

    // Parameter lists: "(Cost 20|Type CrossRace)". Names and order stand in CommandConstants.PARAM_NAMES.

    /// <summary>In the order of the text. A name that comes again adds its value after a ";"; unknown names are dropped.</summary>
    public static OrderedDictionary<string, string> BarSeparatedToParamDict(string text)
    {
        var result = new OrderedDictionary<string, string>();
        foreach (var (name, value) in BarSeparatedToParamList(text))
            result[name] = result.TryGetValue(name, out var earlier) ? earlier + ";" + value : value;
        return result;
    }

    /// <summary>The same, for parameters that may come several times.</summary>
    public static List<(string Name, string Value)> BarSeparatedToParamList(string text)
    {
        var result = new List<(string, string)>();
        foreach (var piece in text.TrimStart('(').TrimEnd(')').Split('|', StringSplitOptions.TrimEntries))
        {
            if (Array.Find(CommandConstants.PARAM_NAMES, name => piece.StartsWith(name, StringComparison.Ordinal)) is { } name)
                result.Add((name, piece[name.Length..].Trim()));
        }
        return result;
    }

    /// <summary>Each value cut into its words, empty ones included. A parameter that came twice has the words of both.</summary>
    public static OrderedDictionary<string, string[]> BarSeparatedToMultiParamDict(string text)
    {
        var result = new OrderedDictionary<string, string[]>();
        foreach (var (name, value) in BarSeparatedToParamDict(text))
            result.Add(name, value.Split(';', ' '));
        return result;
    }

    /// <summary>What stands in the brackets behind an option; null without any.</summary>
    public static OrderedDictionary<string, string[]>? ParseChoiceOptionParams(string text) =>
        text.Contains('(') && text.Contains(')') ? BarSeparatedToMultiParamDict(GetBracketSubstringFrom(text)) : null;

    /// <summary>Empty without parameters.</summary>
    public static string ConvertLineParamDictionaryToString(IReadOnlyCollection<KeyValuePair<string, string>>? parameters) =>
        parameters is { Count: > 0 } ? "(" + string.Join('|', parameters.Select(pair => $"{pair.Key} {pair.Value}")).TrimEnd('|') + ")" : "";

    /// <summary>The first brackets of a text with what they hold; empty without any.</summary>
    public static string GetBracketSubstringFrom(string text) => text.Contains('(') ? "(" + text.Split(Brackets)[1] + ")" : "";

    // Key ids: the last word of a text names its translations, as in "Hello <#DIALOG_1,OPTIONTIP_2>".

    public static List<string>? ParseLocalizedKeyID(string text)
    {
        var end = text.Length;
        while (end > 0 && !char.IsWhiteSpace(text[end - 1]))
            end--;
        var word = text[end..];
        return word.StartsWith("<#", StringComparison.Ordinal) ? [.. word.TrimStart('<', '#').TrimEnd('>').Split(',')] : null;
    }

    /// <summary>The first id that begins with the prefix, or empty.</summary>
    public static string GetLocalizedKeyID(List<string>? ids, string prefix) =>
        prefix == "" ? "" : ids?.Find(id => id.StartsWith(prefix, StringComparison.Ordinal)) ?? "";

    /// <summary>Cuts off the key ids, whichever they are.</summary>
    public static string RemoveKeyID(string text)
    {
        var start = text.LastIndexOf("<#", StringComparison.Ordinal);
        var end = text.LastIndexOf('>');
        return start >= 0 && end > start ? text.Remove(start, end - start + 1).TrimEnd() : text;
    }

    public static LocalizableContent? TryGetLocalizeableContents(List<LocalizableContent> contents, string prefix) =>
        contents.Find(content => content.KEY_PREFIX == prefix);

    // Parameters that the grammar has split already

    /// <returns>The seconds of the fade-out, and what the effect's name depends on.</returns>
    public static (float FadeOutTime, CrossType Type) ParseEffectKV(FabletGrammar.Effect_kvContext[] nodes)
    {
        var (fadeOutTime, crossType) = (0f, CrossType.Empty);
        foreach (var node in nodes)
        {
            if (node.time() is not null && TryParseNumber(node.duration().GetText(), out var seconds))
                fadeOutTime = seconds;
            if (node.type() is null)
                continue;
            if (ReadName<CrossType>(node.type_name().GetText()) is { } known)
                crossType = known;
            else
                ScriptFaults.Report(node.type_name().Start, node.type_name().GetText() + " not in CrossType!",
                    NoMemberOf<CrossType>(node.type_name().GetText()));
        }
        return (fadeOutTime, crossType);
    }

    public static (string IconFile, bool ShowValue, bool ShowLeft, bool ShowName, string DisplayName) ParseAttrKV(FabletGrammar.Attr_kvContext[] nodes)
    {
        var (iconFile, showValue, showLeft, showName, displayName) = ("", false, false, false, "");
        foreach (var node in nodes)
        {
            if (node.show_icon() is not null)
                iconFile = node.filename().GetText();
            if (node.display_name_para() is not null)
                displayName = ReadName(node.name());
            showValue |= node.show_value() is not null;
            showLeft |= node.show_left() is not null;
            showName |= node.show_name() is not null;
        }
        return (iconFile, showValue, showLeft, showName, displayName);
    }

    /// <summary>As readers see it: a node's own text has no blanks.</summary>
    public static string ReadName(FabletGrammar.NameContext name) => string.Join(' ', name.WORD().Select(static word => word.GetText()));

    /// <summary>Parts that are not named are empty. Accessories read "ear_gold": the part in lower case, then the file.</summary>
    public static AppearanceParams ParseAppearanceKV(FabletGrammar.Appearance_kvContext[] nodes)
    {
        var result = new AppearanceParams();
        foreach (var node in nodes)
        {
            var file = node.filename()?.GetText() ?? "";
            if (node.face() is not null)
                result.FaceFile = file;
            else if (node.hair() is not null)
                result.HairFile = file;
            else if (node.outfit() is not null)
                result.OutfitFile = file;
            else if (node.attach() is not null)
                result.AttachFile = file;
            else if (node.emotionk() is not null)
                result.EmotionFile = file;
            else if (node.title() is not null)
                result.Title = node.words().GetText().Trim();
            else if (node.tagName() is not null)
                result.TagName = file;
            else if (node.accessory() is not null)
                result.AccessoryFiles.Add(node.accessorypart_part().GetText().ToLowerInvariant() + "_" + file);
            else if (node.type() is null)
                ScriptFaults.Report(node.Start, "[Script] Unknown appearance key or value",
                    $"\"{node.GetText()}\" is no part of a look.");
        }
        return result;
    }

    /// <summary>The keys are "Position", "DisplayMode" and "State". The first of a key holds.</summary>
    public static OrderedDictionary<string, string> ParseDialogueCurlyParams(FabletGrammar.Dialogue_paramsContext node)
    {
        var result = new OrderedDictionary<string, string>();
        foreach (var pair in node.dialogue_kv())
        {
            var (key, value) = pair switch
            {
                _ when pair.position() is not null => (CommandConstants.POSITION, pair.dialogue_direction().GetText()),
                _ when pair.display_mode() is not null => (CommandConstants.DISPLAY_MODE, pair.display_modes().GetText()),
                _ => (CommandConstants.STATE, pair.statename().GetText()),
            };
            if (!result.TryAdd(key, value))
                ScriptFaults.Report(pair.Start, $"[Script] {key} is set twice",
                    $"{key} is set twice. \"{result[key]}\" holds, not \"{value}\".");
        }
        return result;
    }

    // Single words

    /// <summary>"StartWholeBodyChoice" becomes "wholebody".</summary>
    public static string RemoveFirstAndLastWord(string word)
    {
        var words = InnerCapital().Split(word);
        return words.Length > 2 ? string.Concat(words[1..^1]).ToLowerInvariant() : "";
    }

    public static bool IsValidAnchorCoord(float value) => value is >= 0 and <= 1;

    /// <summary>Script numbers have a point, whatever the reader's country writes.</summary>
    public static bool TryParseNumber(string text, out float number) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number);

    /// <param name="text">As in HTML: "#1B1A33" or "navy".</param>
    public static bool TryReadColor(string text, out Color color)
    {
        if (Color.TryParse(text, out color))
            return true;
        var named = System.Drawing.Color.FromName(text.Replace("grey", "gray", StringComparison.OrdinalIgnoreCase));
        color = new Color(named.R / 255f, named.G / 255f, named.B / 255f);
        return named is { IsKnownColor: true, IsSystemColor: false };
    }

    /// <param name="text">"CrossRace_Anna"; without a name the main character is meant.</param>
    public static bool AnalysisCrossType(string? text, out CrossType type, out string characterName)
    {
        var words = (text ?? "").Split('_');
        characterName = words.Length > 1 && words[1] != "" ? words[1] : CommandConstants.MC;
        type = ReadName<CrossType>(words[0]) ?? CrossType.Empty;
        return type.ToString() == words[0];
    }

    /// <summary>The effect made for the gender and face of a character, where there are several.</summary>
    public static string GetCharacterEffectName(string effectName, CrossType type, string characterName)
    {
        var director = StoryDirector.Instance;
        if (director.StoryConfig is null || characterName == "")
            return effectName;
        switch (type)
        {
            case CrossType.CrossRace:
                return $"{effectName}_{director.SDM.GetCharRace(characterName)}";
            case CrossType.CrossGender or CrossType.CrossAll when director.CanChooseGender:
                var name = $"{effectName}_{director.SDM.GetGenderChoice(characterName)}";
                return StoryDisplayManager.Instance.CharManager.GetFaces(characterName).Count > 1
                    ? $"{name}_{director.SDM.GetCharRace(characterName)}"
                    : name;
            default:
                return effectName;
        }
    }

    [GeneratedRegex("(?<!^)(?=[A-Z])")]
    private static partial Regex InnerCapital();
}

/// <summary>What a script sets of a character's look.</summary>
public sealed class AppearanceParams
{
    public string FaceFile = "", HairFile = "", OutfitFile = "", AttachFile = "", EmotionFile = "", Title = "", TagName = "";

    /// <summary>Each as "ear_gold": the part of the body, then the file.</summary>
    public List<string> AccessoryFiles = [];

    public AppearanceData Of(string character) => new(character, FaceFile, HairFile, OutfitFile, AttachFile, EmotionFile, [.. AccessoryFiles]);

    /// <summary>The parts of the look; the statement adds the rest.</summary>
    public LineParamsFormatter Write()
    {
        var parameters = new LineParamsFormatter();
        parameters.CheckEmptyNullAppend(CommandConstants.FACE, FaceFile);
        parameters.CheckEmptyNullAppend(CommandConstants.HAIR, HairFile);
        parameters.CheckEmptyNullAppend(CommandConstants.OUTFIT, OutfitFile);
        parameters.CheckEmptyNullAppend(CommandConstants.ATTACH, AttachFile);
        parameters.CheckEmptyNullAppend(CommandConstants.EMOTION, EmotionFile);
        return parameters;
    }
}
