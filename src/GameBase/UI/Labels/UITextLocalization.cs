using System.Text.RegularExpressions;

namespace Quorvel.UI;

/// <summary>Writes a localized text with named parameters into the label beside it. It draws anew only when something has changed.</summary>
public sealed partial class UITextLocalization : Component
{
    /// <summary>What a parameter's value is.</summary>
    public enum EParamKeyType
    {
        /// <summary>The text itself.</summary>
        None,
        /// <summary>The id of a story's text.</summary>
        Story,
        /// <summary>The id of an interface text.</summary>
        NonStory,
    }

    [Field] private bool asItIs;
    [Field] private bool lineEndingFix;
    [Field] private bool isStoryTxt;
    [Field] private bool isItemTxt;
    [Field] private ELanguageCode fixedLanguageCode = ELanguageCode.Unknown;
    [Field] private string localizeId = "";
    [Field] private List<LocalizeParam> parameters = [];
    [Field] private Label? targetText;
    [Field] private int maxLength;

    /// <summary>
    /// The template's own words stand in the label already, and code may have put others there since. So nothing is written when the label shows.
    /// </summary>
    [Field] private bool isLiteral;

    public bool isDirty { get; set; } = true;

    /// <summary>Null when there is none.</summary>
    public Label? TargetText => targetText.Alive() ? targetText : targetText = Get<Label>();

    /// <summary>Reads what the label shows; sets the text id, or the text itself with <see cref="AsItIs"/>.</summary>
    public string? text
    {
        get => TargetText?.Text;
        set
        {
            localizeId = value ?? "";
            isLiteral = false;
            isDirty = true;
            RefreshText();
        }
    }

    /// <summary>The id is the text itself. Setting it draws nothing yet.</summary>
    public bool AsItIs
    {
        get => asItIs;
        set
        {
            asItIs = value;
            isDirty = true;
        }
    }

    /// <summary>Shows the words themselves, whatever they look like.</summary>
    public void ShowWords(string words)
    {
        AsItIs = true;
        text = words;
    }

    /// <summary>The same, with what stands around them. Without words nothing shows.</summary>
    public void ShowInBox(string words)
    {
        ShowWords(words);
        Object.Parent!.SetActive(words != "");
    }

    /// <summary>For labels of templates: an id such as BTN_OK is looked up whenever the label shows, any other text stays as it is.</summary>
    public static void Author(Label label, string text)
    {
        label.Text = text;
        var localization = label.Get<UITextLocalization>() ?? label.Object.Add<UITextLocalization>();
        localization.localizeId = text;
        localization.isLiteral = !IsId(text);
    }

    /// <summary>Whether a template means the text that has this id.</summary>
    public static bool IsId(string text) => TextId().IsMatch(text);

    protected override void OnEnable() => RefreshText();

    // A view that is shown again may find another language.
    protected override void OnDisable() => isDirty = true;

    public void RefreshText()
    {
        if (!isDirty || (isLiteral && parameters.Count == 0) || TargetText is not { } label)
            return;
        isDirty = false;
        if (localizeId.Length == 0)
        {
            label.Text = "";
            return;
        }

        TranslateManager.Instance.InitFontAsset(label);
        var shown = EmojiTag().Replace(Translate(localizeId), "<sprite name=$1>");
        foreach (var parameter in parameters)
            shown = shown.Replace($"${{{parameter.name}}}", ValueOf(parameter), StringComparison.Ordinal);
        if (lineEndingFix)
            shown = StringUtility.LineEndingFix(shown);
        if (maxLength > 0 && shown.Length > maxLength)
            shown = shown[..maxLength].Trim() + "...";
        label.Text = shown;
    }

    /// <summary>A value typed by a player must be escaped by the caller (<c>RichText.Escape</c>).</summary>
    public void SetParam(string key, string? value, EParamKeyType keyType = EParamKeyType.None, bool refresh = false)
    {
        var parameter = parameters.Find(other => other.name == key);
        if (parameter is null)
            parameters.Add(parameter = new LocalizeParam { name = key });
        parameter.value = value ?? "";
        parameter.keyType = keyType;
        isDirty = true;
        if (refresh)
            RefreshText();
    }

    public void RemoveParam(string key) => parameters.RemoveAll(parameter => parameter.name == key);

    public void ClearParams() => parameters.Clear();

    /// <summary>The text that the label would begin with; the label itself stays as it is.</summary>
    public string GetTranslateText(string id)
    {
        localizeId = id;
        isDirty = true;
        return EmojiTag().Replace(Translate(id), "<sprite name=$1>");
    }

    /// <summary>No look-up, no parameters: until the label is enabled again.</summary>
    public void SetTextDirect(string content)
    {
        if (TargetText is { } label)
            label.Text = lineEndingFix ? StringUtility.LineEndingFix(content) : content;
        isDirty = false;
    }

    /// <summary>A label that is not dirty keeps its text until it draws anew.</summary>
    public void SetMaxLength(int length, bool refresh = false)
    {
        maxLength = length;
        if (refresh)
            RefreshText();
    }

    public string GetLocalizeId() => localizeId;

    public void ChangeTextColor(Color color)
    {
        if (TargetText is { } label)
            label.Color = color;
    }

    private string Translate(string id)
    {
        if (asItIs || isLiteral)
            return id;
        var texts = DataEntityManager.Instance;
        return isStoryTxt ? texts.TranslateStoryText(id, fixedLanguageCode)
            : isItemTxt ? texts.TranslateItemText(id, fixedLanguageCode)
            : texts.TranslateText(id, fixedLanguageCode);
    }

    private string ValueOf(LocalizeParam parameter) => parameter.keyType switch
    {
        _ when parameter.value.Length == 0 => "",
        EParamKeyType.Story => DataEntityManager.Instance.TranslateStoryText(parameter.value, fixedLanguageCode),
        EParamKeyType.NonStory => DataEntityManager.Instance.TranslateText(parameter.value, fixedLanguageCode),
        _ => parameter.value,
    };

    [GeneratedRegex("^[A-Za-z0-9]+(_[A-Za-z0-9]+)+$")]
    private static partial Regex TextId();

    [GeneratedRegex(@"<(emoji_\d+?)>")]
    private static partial Regex EmojiTag();

    public sealed class LocalizeParam
    {
        [Field] public string name = "";
        [Field] public string value = "";
        [Field] public EParamKeyType keyType;
    }
}
