namespace Quorvel.Config;

/// <summary>What the player and the views of one story must know beside its scripts. Shared; nobody changes it.</summary>
public sealed class StoryConfig : EngineObject
{
    [Field] public List<ChapterConfig> _ChapterConfigs = [];

    /// <summary>Shown after every chapter that names none of its own, in this order.</summary>
    [Field] public List<ChapterCompleteView> _completeViews = [];

    [Field] public List<StoryConfigItem> _StoryItems = [];
    [Field] public List<SpecialAttribute> _SpecialAttributes = [];
    [Field] public bool _ShowBottomMenu;

    /// <summary>The story is read with the menus of earlier days: one at the top, one at the side.</summary>
    [Field] public bool _ClassicMenus;

    [Field] public List<StoryBottomMenuItem> _StoryBottomMenuItems = [];
    [Field] public string _IdeaBoardSubject = "IdeaBoard";
    [Field] public List<string> _statefulCharacters = [];
    [Field] public AttributePreviewTheme _attributePreviewTheme;
    [Field] public List<string> _ignoreCheckCharacter = [];
    [Field] public List<EffectEmotion> _effectEmotionList = [];

    /// <summary>Names with commas between them: characters with the face of the main character.</summary>
    [Field] public string? samplesToMatchMC;

    /// <summary>Likewise, with the face and the hair.</summary>
    [Field] public string? raceAndHairToMatchMC;

    [Field] public StoryGenderConfig _GenderConfig = new();

    /// <summary>Looping choices whose letters old versions saved in the wrong order.</summary>
    [Field] public List<string> _ProblemLoopChoiceTag = [];

    public IReadOnlyList<StoryBottomMenuItem> BottomMenuItems => _StoryBottomMenuItems;
    public string IdeaBoardSubject => _IdeaBoardSubject;
    public IReadOnlyList<ChapterCompleteView> CompleteViews => _completeViews;
    public IReadOnlyList<StoryConfigItem> StoryItems => _StoryItems;
    public IReadOnlyList<SpecialAttribute> SpecialAttributes => _SpecialAttributes;
    public AttributePreviewTheme AttributePreviewTheme => _attributePreviewTheme;
    public IReadOnlyList<string> IgnoreCheckCharacter => _ignoreCheckCharacter;
    public IReadOnlyList<EffectEmotion> EffectEmotionList => _effectEmotionList;
    public bool ShowBottomMenu => _ShowBottomMenu;
    public bool ClassicMenus => _ClassicMenus;
    public string? SamplesToMatchMC => samplesToMatchMC;
    public string? RaceAndHairToMatchMC => raceAndHairToMatchMC;
    public StoryGenderConfig GenderConfig => _GenderConfig;
    public IReadOnlyList<string> ProblemLoopChoiceTag => _ProblemLoopChoiceTag;
    public bool CanChooseGender => _GenderConfig.ChooseGender;
    public int Length => _ChapterConfigs.Count;

    /// <param name="chapterIndex">Counted from 1.</param>
    public ChapterConfig? GetChapterConfig(int chapterIndex) =>
        chapterIndex < 1 ? null : _ChapterConfigs.Find(chapter => chapter._ChapterIndex == chapterIndex);

    public IReadOnlyList<ChapterCompleteView> GetCompleteViews(int chapterIndex) =>
        GetChapterConfig(chapterIndex) is { _completeViews: { Count: > 0 } own } ? own : CompleteViews;

    public StoryConfigItem? GetConfigItem(string itemId)
    {
        var item = _StoryItems.Find(item => item._id == itemId);
        if (item is null)
            LogUtil.Error("StoryConfig Item : " + itemId + " not exist");
        return item;
    }

    public bool HasConfigItem(string itemId) => _StoryItems.Exists(item => item._id == itemId);

    public SpecialAttribute? GetSpecialAttribute(SpecialAttributeType Type) => GetSpecialAttribute(Type.ToString());

    /// <param name="Type">The name of a <see cref="SpecialAttributeType"/>.</param>
    public SpecialAttribute? GetSpecialAttribute(string Type)
    {
        var attribute = _SpecialAttributes.Find(attribute => attribute._Type.ToString() == Type);
        if (attribute is null)
            LogUtil.Error("StoryConfig Attribute : " + Type + " not exist");
        return attribute;
    }

    /// <summary>The character is animated as a whole.</summary>
    public bool IsStatefulCharacter(string charName) => _statefulCharacters.Contains(charName);

    public void TryCreateChapterConfig(int chapterIndex)
    {
        if (chapterIndex >= 1 && GetChapterConfig(chapterIndex) is null)
            _ChapterConfigs.Add(new ChapterConfig { _ChapterIndex = chapterIndex });
    }

    public void TryDeleteChapterConfig(int chapterIndex)
    {
        if (GetChapterConfig(chapterIndex) is { } chapter)
            _ChapterConfigs.Remove(chapter);
    }

    /// <summary>The content builder has found all that could be wrong.</summary>
    public void Check() { }
}

/// <summary>What a chapter shows at its end.</summary>
public sealed class ChapterConfig
{
    [Field] public int _ChapterIndex;

    /// <summary>Its bars.</summary>
    [Field] public List<CharacterData> _ChapterData = [];

    /// <summary>In place of the story's. Each view is one tap more between a line and the next chapter's first.</summary>
    [Field] public List<ChapterCompleteView> _completeViews = [];

    public sealed class CharacterData
    {
        /// <summary>Of the character and of its attribute.</summary>
        [Field] public string _name = "";

        /// <summary>Shown in place of the name that the reader gave.</summary>
        [Field] public string _tempName = "";

        [Field] public int _maxValue;
        [Field] public AttributeType type;
    }
}

/// <summary>Something the reader collects.</summary>
public sealed class StoryConfigItem
{
    [Field] public string _id = "";
    [Field] public int _maxProgress;

    /// <summary>One picture for each step of progress.</summary>
    [Field] public List<string> _iconList = [];

    [Field] public StoryBottomMenuItem BottomMenuType;

    // Text ids and pictures. Progress beyond the last step counts as the last.

    public string GetName(int progress) => $"{_id}_{LevelOf(progress)}";

    public string GetDescription(int progress) => $"{_id}_Des_{LevelOf(progress)}";

    /// <summary>Empty without any picture.</summary>
    public string GetIconString(int progress) =>
        _iconList.Count == 0 ? "" : LevelOf(progress) is var level && level < _iconList.Count ? _iconList[level] : _iconList[0];

    private int LevelOf(int progress) => Math.Min(Math.Max(progress, 0), _maxProgress);
}

public sealed class SpecialAttribute
{
    [Field] public SpecialAttributeType _Type;
    [Field] public string _attributeName = "";
    [Field] public string _icon = "";
    [Field] public int MaxValue;
}

/// <summary>The emotions of a character that play an effect.</summary>
public sealed class EffectEmotion
{
    [Field] public string characterName = "";
    [Field] public List<string> emotionList = [];
}

/// <summary>The characters whose gender the reader chooses, and the texts that depend on it.</summary>
public sealed class StoryGenderConfig
{
    [Field] public bool ChooseGender;
    [Field] public List<GenderChooseCharacter> Character = [];
    [Field] public List<GenderChooseValue> KeyValue = [];

    public bool canChooseGender => ChooseGender;
    public IReadOnlyList<GenderChooseCharacter> Characters => Character;
    public IReadOnlyList<GenderChooseValue> KeyValues => KeyValue;

    public bool ContainsGenderChooseCharacter(string name) => GetGenderChooseCharacter(name) is not null;

    public GenderChooseCharacter? GetGenderChooseCharacter(string name) => Character.Find(character => character.Name == name);

    public bool ContainsGenderChooseKeyValue(string key) => GetGenderChooseKeyValue(key) is not null;

    public GenderChooseValue? GetGenderChooseKeyValue(string key) => KeyValue.Find(value => value.Key == key);
}

public sealed class GenderChooseCharacter
{
    [Field] public string Name = "";

    /// <summary>"M" or "F".</summary>
    [Field] public string DefaultGender = "F";

    [Field] public string DefaultName_Male = "";
    [Field] public string DefaultName_Female = "";
}

public sealed class GenderChooseValue
{
    [Field] public string Key = "";
    [Field] public string MaleValue = "";
    [Field] public string FemaleValue = "";
}

public enum ChapterCompleteView { UIItemGainView, UIIntimacyView, UIPrestigeView, UIExploreView }

public enum StoryBottomMenuItem { Inventory, IdeaBoard }

public enum AttributePreviewTheme { Common, Retro }

public enum AttributeType { Intimacy, Popularity, None }

public enum SpecialAttributeType { Attack, Intelligence, Courage }
