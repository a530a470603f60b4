using System.Text;

// Texts name what they don't know yet: "${FirstName_Leo}" in what is said, "$<FirstName_Leo>" in names and tags.
public static partial class ANTLRUtility
{
    private const string FirstName = "FirstName", LastName = "LastName";

    /// <summary>Every "${...}" of a text.</summary>
    public static List<string> GetCustomAttrs(string text) => GetAttrs(text, '{', '}');

    /// <summary>Every "$&lt;...&gt;" of a text.</summary>
    public static List<string> GetDisplayAttrs(string text) => GetAttrs(text, '<', '>');

    public static List<string> GetAttrs(string text, char startMark, char endMark)
    {
        var result = new List<string>();
        Replace(text, startMark, endMark, name =>
        {
            result.Add($"${startMark}{name}{endMark}");
            return "";
        });
        return result;
    }

    /// <summary>What the names in a text stand for now; null when there are none.</summary>
    public static Dictionary<string, string>? GetCustomAttributes(string? text)
    {
        if (string.IsNullOrEmpty(text) || !text.Contains("${"))
            return null;
        var result = new Dictionary<string, string>();
        Replace(text, '{', '}', name => result[name] = Resolve(name, withGenderKeys: false));
        return result;
    }

    /// <summary>For every text that the reader sees. Null for an empty one.</summary>
    public static string? InsertCustomAttributes(string? text) => ReplaceCustomAttributes(text, '{', '}');

    /// <summary>For the names of speakers.</summary>
    public static string? ReplaceDisplayName(string? text) => ReplaceCustomAttributes(text, '<', '>');

    public static string? ReplaceCustomAttributes(string? text, char startMark, char endMark) =>
        string.IsNullOrEmpty(text) ? null : Replace(text, startMark, endMark, name => Resolve(name, withGenderKeys: true));

    /// <summary>A tag may depend on a chosen gender; any other name in it is dropped.</summary>
    public static string ReplaceTagName(string tag) => Replace(tag, '<', '>', name =>
        name.StartsWith(CommandConstants.GENDER, StringComparison.Ordinal)
            ? StoryDirector.Instance.SDM.GetGenderChoice(CharacterIn(name, CommandConstants.GENDER))
            : "");

    /// <summary>One pass: what is put in is not looked at again, since players choose their names.</summary>
    internal static string Replace(string text, char startMark, char endMark, Func<string, string> valueOf)
    {
        StringBuilder? result = null;
        var done = 0;
        for (var start = 0; (start = text.IndexOf('$', start)) >= 0;)
        {
            // A mark that ends the text opens nothing.
            if (start + 2 >= text.Length || text[start + 1] != startMark)
            {
                start++;
                continue;
            }
            var end = text.IndexOf(endMark, start);
            if (end < 0)
                break;
            result ??= new StringBuilder();
            result.Append(text, done, start - done).Append(valueOf(text[(start + 2)..end]));
            start = done = end + 1;
        }
        return result?.Append(text, done, text.Length - done).ToString() ?? text;
    }

    private static string Resolve(string name, bool withGenderKeys)
    {
        // Players write the names, and labels read the texts around them as rich text.
        var progress = StoryDirector.Instance.SDM;
        if (name.StartsWith(CommandConstants.CUSTOM_NAME, StringComparison.Ordinal))
            return RichText.Escape(progress.GetCustomName(CharacterIn(name, CommandConstants.CUSTOM_NAME)));
        if (name.StartsWith(FirstName, StringComparison.Ordinal))
            return RichText.Escape(progress.GetFirstName(CharacterIn(name, FirstName)));
        if (name.StartsWith(LastName, StringComparison.Ordinal))
            return RichText.Escape(progress.GetLastName(CharacterIn(name, LastName)));
        if (withGenderKeys && name.StartsWith(CommandConstants.GENDER_KEY, StringComparison.Ordinal))
            return ResolveGenderKey(name);
        return StoryUtility.GetStringAttribute(name);
    }

    /// <param name="name">"GenderKey_Leo_hisher".</param>
    private static string ResolveGenderKey(string name)
    {
        var words = name.Replace(CommandConstants.GENDER_KEY, "").TrimStart('_').Split('_');
        if (words is not [var character, var key] || !StoryDirector.Instance.SDM.TryGetCharacterGender(character, out var gender))
        {
            ScriptFaults.ReportHere("[GenderKey] no gender for " + name,
                $"\"{name}\" leaves a gap in the text: it wants somebody whom \"_GenderConfig\" in the story's settings names, as in \"GenderKey_MC_he\".");
            return "";
        }
        if (StoryDirector.Instance.StoryConfig!.GenderConfig.GetGenderChooseKeyValue(key) is not { } texts)
        {
            ScriptFaults.ReportHere("[GenderKey] not contain key " + key,
                $"The story's settings have no words under \"{key}\" for women and men.");
            return "";
        }
        return gender == CommandConstants.MALE ? texts.MaleValue : texts.FemaleValue;
    }

    private static string CharacterIn(string name, string keyword) =>
        name.Replace(keyword, "").TrimStart('_') is { Length: > 0 } character ? character : CommandConstants.MC;
}
