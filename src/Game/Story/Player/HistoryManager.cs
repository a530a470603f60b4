using Quorvel.UserData;
using static CharacterRuntimeConstants;

namespace Quorvel.History;

/// <summary>Hands every confirmed choice to the history of its chapter. Touched when a story starts, so that it hears the first one.</summary>
public sealed class HistoryManager : SimpleSingleton<HistoryManager>
{
    protected override void Init() => TamberEventManager.AddListener<HistoryOptionDataEvent>(AddHistoryOption);

    public override void Destroy()
    {
        TamberEventManager.RemoveListener<HistoryOptionDataEvent>(AddHistoryOption);
        base.Destroy();
    }

    /// <summary>The choices are the player's: there is nothing to forget here.</summary>
    public void Reset() { }

    public void AddHistoryOption(HistoryOptionDataEvent raised) => PlayerDataManager.Instance.AddChapterHistoryOption(raised);
}

/// <summary>The player confirmed a choice.</summary>
public sealed class HistoryOptionDataEvent : TamberGameEvent
{
    public readonly string tag;
    public readonly string? choiceLetter, rawText, fileName, costType, lockWhen, face, hair, outfit, showicon, itemfile, title;
    public readonly int costAmount;
    public readonly List<string> accessories;

    /// <summary>A choice of words, deeds or things.</summary>
    public HistoryOptionDataEvent(LineOption option, string tag)
    {
        this.tag = tag;
        (choiceLetter, rawText, fileName) = (option.ChoiceLetter, option.RawText, option.FileName);
        (costType, costAmount, lockWhen) = (option.CostType, option.CostAmount, option.LockWhen);
        (showicon, itemfile, title) = (option.ShowIcon, option.ItemFile, option.Title);
        (face, hair, outfit, accessories) = (option.Face, option.Hair, option.Outfit, option.Accessory);
    }

    /// <summary>A choice of looks.</summary>
    /// <param name="lookPart">"face", "hair", "outfit" or "accessory"; anything else is the whole suit.</param>
    public HistoryOptionDataEvent(LineOption option, string lookPart, string storyCode, int chapterIndex, string tag, string accessoryPart)
        : this(option, tag)
    {
        if (lookPart is not (Face or Hair or Outfit or Accessory))
            return;
        face = lookPart == Face ? option.FileName : null;
        hair = lookPart == Hair ? option.FileName : null;
        outfit = lookPart == Outfit ? option.FileName : null;
        accessories = lookPart == Accessory ? [$"{accessoryPart}_{option.FileName}"] : [];
    }
}
