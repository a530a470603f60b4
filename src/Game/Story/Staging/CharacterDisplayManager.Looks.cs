using Quorvel;
using Quorvel.Scene;

// Choices of looks. The options pass by like on a carousel, each worn by the character itself.
public partial class CharacterDisplayManager
{
    /// <summary>Hidden, and dressed as the character came into the choice: options without a look of their own, and a new beginning, return to it.</summary>
    private CharacterBase? saveLook;

    private CharacterBase? curChar;

    /// <summary>The block whose looks are on offer.</summary>
    public LineGroupAppearanceChoice? lgAppearanceChoice { get; set; }

    public void InitLookChoice(LineGroupLookChoice group)
    {
        InitCharacter(group.CharName);
        if (Stored(group.CharName) is not { } character)
            return;
        Turn(character, 1);
        saveLook = CharacterBase.CreateView(Director.StoryCode, character, StoryScene.CharacterParentNormal);
        // What is saved of its look may come from the choice that begins anew.
        saveLook?.ChangeLook(character);
        saveLook?.Object.SetActive(false);
    }

    /// <summary>Puts on the first option that isn't hidden, and shows the character alone.</summary>
    public void InitAppearanceChoice()
    {
        if (lgAppearanceChoice is not { } choice)
            return;
        TakeStage(choice.CharName);
        if (curChar is not null)
            ChangeCharacterAppearanceUsingOptionData(curChar, choice.LookPart, FirstOption(choice));
    }

    /// <summary>Each pet is a character of its own; the story's attribute says which one it is.</summary>
    public void InitPetChoice()
    {
        if (lgAppearanceChoice is not { } choice)
            return;
        Director.SDM.SetAttribute(choice.CharName, FirstOption(choice).FileName ?? "");
        TakeStage(choice.CharName);
    }

    public Tween DOToggleAppearanceChoiceLook(ChoiceDirection direction) => new Sequence();

    /// <summary>Puts on the character what the option at this index offers. Beyond the first or last one: that one.</summary>
    public virtual void InstantChangeLook(LineGroupAppearanceChoice choice, int index)
    {
        if (Stored(choice.CharName) is { } character)
            ChangeCharacterAppearanceUsingOptionData(character, choice.LookPart, choice.Options[Math.Clamp(index, 0, choice.Options.Count - 1)]);
    }

    public void ChangeCharacterAppearanceUsingOptionData(CharacterBase character, string lookPart, LineOption option)
    {
        if (!option.HasLookChoiceParams())
        {
            if (saveLook.Alive())
                character.ChangeLook(saveLook);
            return;
        }
        switch (lookPart)
        {
            case "face":
                character.ChangeRace(option.FileName);
                break;
            case "hair":
                character.ChangeHair(option.FileName);
                break;
            case "outfit":
                character.ChangeOutfit(option.FileName);
                break;
            case "accessory":
                character.ChangeAccessory($"{option.AccessoryPart?.ToLowerInvariant()}_{option.FileName}");
                break;
            case "multi" or "wholebody":
                ChangeWholeBodyAppearance(character, option.Hair, option.Face, option.Outfit, null, null, option.Accessory);
                break;
            case "pet":
                break;
            default:
                LogUtil.Error("Unrecognized lookPart : " + lookPart);
                break;
        }
    }

    public void WholeBodyChoiceStartEmotion() => curChar?.ChangeEmotionWithAnimation(LookChoiceSettings.Current.StartWholeBodyChoiceEmotion);

    public void LookChoiceShowEmotion() => curChar?.ChangeEmotionWithAnimation("smile");

    /// <param name="shouldRestart">The character comes out as it went in, to choose anew.</param>
    public void EndLookChoice(bool shouldRestart)
    {
        InstantHideAllCharacters();
        if (saveLook.Alive() && shouldRestart)
            CharacterStorage.SetCharacterByAppearanceName(saveLook.CharName, saveLook);
        else if (saveLook.Alive())
            saveLook.Object.Destroy();
        saveLook = curChar = null;
    }

    private static LineOption FirstOption(LineGroupAppearanceChoice choice) =>
        choice.Options.Find(static option => !ANTLRUtility.HasMetHideCondition(option)) ?? choice.Options[0];

    private void TakeStage(string charName)
    {
        curChar = Stored(charName);
        if (curChar is null)
            return;
        curChar.ChangeEmotion(curChar.DefaultEmotion);
        CentralizeCharacterPosition(curChar);
        curChar.Object.SetActive(true);
    }
}
