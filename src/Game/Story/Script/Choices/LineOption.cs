/*
 * Reads one lettered option line and holds what its brackets say about price, conditions, looks
 * and texts. Init comes first: it takes the letter and the raw text, stores the display texts in
 * Localization and passes each bracket parameter to ReadParam, which fills the properties. A
 * condition block then calls SetCondition, which takes the whole bracket text as the condition,
 * while a choice can call CheckParams to report what could not be read. The raw text is kept,
 * because the brackets are cut out of it again for checking and for writing the line back.
 */
using System.Globalization;

/// <summary>"A. Open the door (Cost Diamond 5)": one option of a choice, or one branch of a condition block.</summary>
public sealed class LineOption : TracelessLine
{
    /// <summary>
    /// The same prefix stores a text in Init or ReadParam and finds it again in the key and text
    /// properties, so both sides have to use one constant.
    /// </summary>
    public const string OPTION_KEY_PREFIX = "OPTION";
    public const string TITLE_KEY_PREFIX = "OPTIONTITLE";
    public const string TIP_KEY_PREFIX = "OPTIONTIP";

    /// <summary>
    /// The names that CheckParams accepts, one for each case in ReadParam. A new case needs its
    /// name here too, or the parameter is read and still reported. FreeWhen is absent because it is
    /// part of Cost.
    /// </summary>
    private static readonly string[] ParamNames =
    [
        CommandConstants.COST, CommandConstants.FILE, CommandConstants.HIDE_WHEN, CommandConstants.FACE, CommandConstants.HAIR,
        CommandConstants.OUTFIT, CommandConstants.LOCK_WHEN, CommandConstants.SHOW_ICON, CommandConstants.ITEM_FILE,
        CommandConstants.TITLE, CommandConstants.TIP, CommandConstants.TYPE, CommandConstants.CHARNAME, CommandConstants.ACCESSORY,
    ];

    /// <summary>
    /// Stays null when the text has no parameters. It keeps their order, so WriteParams gives them
    /// back as they were written.
    /// </summary>
    private OrderedDictionary<string, string>? parameters;
    private OrderedDictionary<string, string[]> paramWords = [];
    /// <summary>
    /// Found while reading but reported only by CheckParams, since the brackets of a condition
    /// block are no price list.
    /// </summary>
    private bool hasUnclearPrice;

    public override LineType Type => LineType.Option;

    public string? ChoiceLetter { get; set; }

    /// <summary>In look choices: the face, hair or outfit on offer.</summary>
    public string? FileName { get; set; }

    /// <summary>Only "Diamond" costs anything.</summary>
    public string CostType { get; set; } = CommandConstants.DEFAULT;

    /// <summary>
    /// Stays 0 when the number is missing, unreadable or too large. A negative number is stored as
    /// it is and marked as unclear.
    /// </summary>
    public int CostAmount { get; set; }

    // Conditions keep the blanks between their words.

    public string? Condition { get; set; }

    public string? HideWhen { get; set; }

    public string? LockWhen { get; set; }

    /// <summary>
    /// Init fills it from the end of the Cost parameter, not from an entry of its own.
    /// </summary>
    public string? FreeWhen { get; set; }

    public string? Face { get; set; }

    public string? Hair { get; set; }

    /// <summary>Each as "ear_gold": the part of the body, then the file.</summary>
    public List<string> Accessory { get; } = [];

    public string? Outfit { get; set; }

    /// <summary>A special attribute whose icon stands beside the option.</summary>
    public string? ShowIcon { get; set; }

    public string? ItemFile { get; set; }

    public string? Title { get; set; }

    /// <summary>Tells why a locked option is locked.</summary>
    public string? Tip { get; set; }

    /// <summary>False for an option that a looping choice no longer offers.</summary>
    public bool CanVisit { get; set; } = true;

    public CrossType OptionType { get; set; }

    public string? CharName { get; set; }

    /// <summary>In accessory choices: the part of the body.</summary>
    public string? AccessoryPart { get; set; }

    /// <summary>The text with its parameters.</summary>
    public string RawText { get; private set; } = "";

    public string Key_ID => Localization.Key(OPTION_KEY_PREFIX);

    public string OptionTitleKey_ID => Localization.Key(TITLE_KEY_PREFIX);

    public string OptionTipKey_ID => Localization.Key(TIP_KEY_PREFIX);

    public string RawOptionText => Localization.Text(OPTION_KEY_PREFIX);

    public string OptionTitleText => Localization.Text(TITLE_KEY_PREFIX);

    public string OptionTipText => Localization.Text(TIP_KEY_PREFIX);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LoptionContext)node;
        ChoiceLetter = statement.option().GetText()[..1];
        RawText = statement.choice_text().GetText().Trim();
        // Without parameters the whole text is shown, brackets included.
        if (ANTLRUtility.ParseChoiceOptionParams(RawText) is not { } words)
        {
            Localization.Add(OPTION_KEY_PREFIX, RawText);
            return;
        }
        // Cut at the last bracket, so earlier ones stay in the text: "Wave (shyly) (Cost Diamond
        // 5)" shows "Wave (shyly)".
        Localization.Add(OPTION_KEY_PREFIX, RawText[..RawText.LastIndexOf('(')].TrimEnd());
        (parameters, paramWords) = (ANTLRUtility.BarSeparatedToParamDict(Brackets), words);
        foreach (var (name, value) in parameters)
            ReadParam(name, value, words[name]);
    }

    /// <summary>Blocks show their options; none runs one.</summary>
    public override void Execute()
    {
        ScriptFaults.Warn(this, $"[Script] The option '{this}' belongs to no choice",
            "This option is never shown. All options of a choice stand above its first route.");
        // Ends the step after the warning, so the story goes on behind the stray option.
        EndExecute();
    }

    public string GetDisplayText() => Display(RawOptionText);

    public string GetTitleText() => Display(OptionTitleText);

    public string GetTipText() => Display(OptionTipText);

    public bool HasLookChoiceParams() =>
        Accessory.Count > 0 || new[] { Hair, Face, Outfit, FileName }.Any(file => !string.IsNullOrEmpty(file));

    public bool NeedChange() => OptionType != CrossType.Empty;

    public bool NeedGenderChoose() => Director.NeedGenderChoose(OptionType);

    /// <summary>In condition blocks the text in brackets decides.</summary>
    public void SetCondition() => Condition = Brackets.Trim('(', ')');

    /// <summary>Reports what the brackets hold beside parameters. Not for condition blocks.</summary>
    public void CheckParams()
    {
        if (hasUnclearPrice)
            ScriptFaults.Report(this, "[Script] Check 'Cost Diamond Number' format",
                "The price is not clear. Write it as \"Cost Diamond 25\", or \"Cost Diamond 25 FreeWhen HasItem key\".");
        ANTLRUtility.CheckName<CrossType>(this, parameters?.GetValueOrDefault(CommandConstants.TYPE));
        // Only the first word of each entry is compared: "(Cost Diamond 5|Price 3)" warns of
        // "Price 3" and accepts the rest.
        foreach (var entry in Brackets.Trim('(', ')').Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
            if (!ParamNames.Contains(entry.Split(' ', '\t')[0]))
                ScriptFaults.Warn(this, "[Script] An option has no parameter " + entry,
                    $"\"{entry}\" is no parameter of an option and is left out.");
    }

    /// <summary>The option as a translator reads it.</summary>
    public string GetTranslateContentLatter()
    {
        // The blank comes with the text, so an option without one gives "A. (Cost Diamond 5)" with
        // a single blank.
        var text = RawOptionText == "" ? "" : " " + Translate(RawOptionText);
        return $"{ChoiceLetter}.{text} {WriteParams(Translate(OptionTitleText), Translate(OptionTipText))}".TrimEnd();
    }

    public override string ToString() =>
        $"{ChoiceLetter}. {RawText}".TrimEnd() + ANTLRUtility.KeyIDMark(Key_ID, OptionTitleKey_ID, OptionTipKey_ID);

    public override string ToString(string keyID) =>
        $"{ChoiceLetter}. {(Key_ID == "" ? "" : Key_ID + " ")}{WriteParams(OptionTitleKey_ID, OptionTipKey_ID)}".TrimEnd();

    /// <summary>With what they hold; empty without any.</summary>
    private string Brackets => ANTLRUtility.GetBracketSubstringFrom(RawText);

    private static string Display(string text) => ANTLRUtility.InsertCustomAttributes(StoryUtility.GetLocalizedString(text)) ?? "";

    /// <summary>
    /// Names, files and the like take the first word, conditions take all words joined by single
    /// blanks, and Title and Tip take the whole value. A name without a case is passed over here
    /// and left to CheckParams.
    /// </summary>
    private void ReadParam(string name, string value, string[] words)
    {
        var word = words[0];
        switch (name)
        {
            case CommandConstants.COST: ReadCost(words); break;
            case CommandConstants.FILE: FileName = word; break;
            case CommandConstants.FACE: Face = word; break;
            case CommandConstants.HAIR: Hair = word; break;
            case CommandConstants.OUTFIT: Outfit = word; break;
            case CommandConstants.SHOW_ICON: ShowIcon = word; break;
            case CommandConstants.ITEM_FILE: ItemFile = word; break;
            case CommandConstants.CHARNAME: CharName = word; break;
            case CommandConstants.HIDE_WHEN: HideWhen = string.Join(' ', words); break;
            case CommandConstants.LOCK_WHEN: LockWhen = string.Join(' ', words); break;
            case CommandConstants.TITLE: Localization.Add(TITLE_KEY_PREFIX, Title = value); break;
            case CommandConstants.TIP: Localization.Add(TIP_KEY_PREFIX, Tip = value); break;
            // An unknown name leaves OptionType as it was; CheckParams looks at the same name
            // again.
            case CommandConstants.TYPE: OptionType = ANTLRUtility.ReadName<CrossType>(word) ?? OptionType; break;
            case CommandConstants.ACCESSORY: Accessory.AddRange(Pairs(words).Select(pair => $"{pair.Part}_{pair.File}")); break;
        }
    }

    // "Diamond 25 FreeWhen Courage > 3"
    private void ReadCost(string[] words)
    {
        CostType = words[0];
        // Clear are two words, or four and more with FreeWhen third. "Diamond 25" passes;
        // "Diamond" alone and "Diamond 25 FreeWhen" do not, as the number or the condition is
        // missing.
        hasUnclearPrice = !int.TryParse(words.ElementAtOrDefault(1), CultureInfo.InvariantCulture, out var amount) || amount < 0
            || (words.Length > 2 && (words.Length == 3 || words[2] != CommandConstants.FREE_WHEN));
        CostAmount = amount;
        // Of "Diamond 25 FreeWhen Courage > 3" the first three words are skipped, which leaves
        // "Courage > 3".
        if (words.Length > 3 && words[2] == CommandConstants.FREE_WHEN)
            FreeWhen = string.Join(' ', words.Skip(3));
    }

    /// <summary>
    /// Takes the words two by two and drops a last one without a partner: "Ear gold Neck" gives
    /// only ("ear", "gold").
    /// </summary>
    private static IEnumerable<(string Part, string File)> Pairs(string[] words) =>
        words.Chunk(2).Where(pair => pair.Length == 2).Select(pair => (pair[0].ToLowerInvariant(), pair[1]));

    private string WriteParams(string title, string tip)
    {
        // A condition may begin like a parameter: "Charm > 3" like "Char".
        if (Condition is not null || parameters is not { Count: > 0 })
            return Brackets;
        // Title and tip are replaced by what the caller passes, either translations or keys.
        // Accessories are written one pair to an entry: "Accessory Ear gold Neck pearl" becomes
        // "Accessory ear gold|Accessory neck pearl".
        var pieces = parameters.Select(entry => entry.Key switch
        {
            CommandConstants.TITLE => $"{entry.Key} {title}",
            CommandConstants.TIP => $"{entry.Key} {tip}",
            CommandConstants.ACCESSORY => string.Join('|', Pairs(paramWords[entry.Key]).Select(pair => $"{entry.Key} {pair.Part} {pair.File}")),
            _ => $"{entry.Key} {entry.Value}".TrimEnd(),
        });
        return $"({string.Join('|', pieces)})";
    }
}
