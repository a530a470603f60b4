using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using static CharacterRuntimeConstants;

// Choices of looks. The options pass by like on a carousel, each worn by the character itself.
public partial class CharacterDisplayManager
{
    /// <summary>Hidden, and dressed as the character came into the choice: options without a look of their own, and a new beginning, return to it.</summary>
    private CharacterBase? saveLook;

    private CharacterBase? curChar;

    /// <summary>Of the option on show.</summary>
    private int curIndex;

    /// <summary>The block whose looks are on offer.</summary>
    public LineGroupAppearanceChoice? lgAppearanceChoice { get; private set; }

    public void SetLineGroupAppearanceChoice(LineGroupAppearanceChoice group) => lgAppearanceChoice = group;

    public void InitLookChoice(LineGroupLookChoice group)
    {
        if (group.AppearanceChoices is [{ LookPart: Pet } pets, ..])
            TakeFirstPet(pets);
        InitCharacter(group.CharName);
        if (Stored(group.CharName) is not { } character)
            return;
        Turn(character, 1);
        saveLook = CharacterBase.CreateView(Director.StoryCode, character, StoryScene.CharacterParentNormal);
        // What is saved of the character's look may come from the choice that begins anew.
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

    public void InitPetChoice()
    {
        if (lgAppearanceChoice is not { } choice)
            return;
        TakeFirstPet(choice);
        TakeStage(choice.CharName);
    }

    /// <summary>The character leaves, and comes in on the other side in the next option that isn't hidden. Ends when both have arrived.</summary>
    public Tween DOToggleAppearanceChoiceLook(ChoiceDirection direction)
    {
        if (lgAppearanceChoice is not { Options.Count: > 0 } choice || !curChar.Alive())
            return new Sequence();
        curIndex = UILookChoice.NextIndex(choice, curIndex, direction);
        var leaving = curChar;
        if (InitNextChar(choice, leaving) is not { } coming)
            return new Sequence();
        leaving.Object.SetActive(true);
        leaving.ChangeEmotion(leaving.CurEmotion);

        var (outData, inData) = (LookChoiceSettings.Current.MoveOutData, LookChoiceSettings.Current.MoveInData);
        var side = (int)direction * ScreenUtil.StdHWRatio / ScreenUtil.HWRatio;
        coming.Object.LocalPosition = coming.Object.LocalPosition with { X = inData.Distance * side };
        return new Sequence()
            .AppendInterval(outData.Delay)
            .Append(leaving.Object.MoveLocalXTo(-outData.Distance * side, outData.Duration).Ease(outData.Curve).OnComplete(() =>
            {
                curChar = coming;
                CharacterStorage.SetCharacterByAppearanceName(choice.CharName, coming);
                if (leaving.Alive())
                    leaving.Object.Destroy();
            }))
            .Insert(inData.Delay, coming.Object.MoveLocalXTo(0, inData.Duration).Ease(inData.Curve));
    }

    /// <summary>Puts on the character what the option at this index offers. Beyond the first or last one: that one.</summary>
    public virtual void InstantChangeLook(LineGroupAppearanceChoice choice, int index)
    {
        if (Stored(choice.CharName) is not { } character)
            return;
        ChangeCharacterAppearanceUsingOptionData(character, choice.LookPart, choice.Options[Math.Clamp(index, 0, choice.Options.Count - 1)]);
        TurnToChoice(choice);
    }

    /// <summary>Whole looks are shown the other way round.</summary>
    public void TurnToChoice(LineGroupAppearanceChoice choice) => Turn(Stored(choice.CharName), choice.LookPart == WholeBody ? -1 : 1);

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
            case Face:
                character.ChangeRace(option.FileName);
                break;
            case Hair:
                character.ChangeHair(option.FileName);
                break;
            case Outfit:
                character.ChangeOutfit(option.FileName);
                break;
            case Accessory:
                character.ChangeAccessory($"{option.AccessoryPart?.ToLowerInvariant()}_{option.FileName}");
                break;
            case Multi or WholeBody:
                ChangeWholeBodyAppearance(character, option.Hair, option.Face, option.Outfit, null, null, option.Accessory);
                break;
            case Pet:
                break;
            default:
                LogUtil.Error("Unrecognized lookPart : " + lookPart);
                break;
        }
    }

    public void WholeBodyChoiceStartEmotion() => curChar?.ChangeEmotionWithAnimation(LookChoiceSettings.Current.StartWholeBodyChoiceEmotion);

    public void LookChoiceShowEmotion() => curChar?.ChangeEmotionWithAnimation(Smile);

    public void HideCurCharacter() => curChar?.Object.SetActive(false);

    /// <param name="shouldRestart">The character comes out as it went in, to choose anew.</param>
    public void EndLookChoice(bool shouldRestart)
    {
        InstantHideAllCharacters();
        if (shouldRestart)
            ResetLook();
        else
            RemoveSavedLook();
        curChar = null;
    }

    /// <summary>The character is again as it came into the choice.</summary>
    public void ResetLook()
    {
        if (saveLook.Alive())
            CharacterStorage.SetCharacterByAppearanceName(saveLook.CharName, saveLook);
        saveLook = null;
    }

    public void RemoveSavedLook()
    {
        if (saveLook.Alive())
            saveLook.Object.Destroy();
        saveLook = null;
    }

    /// <summary>Each pet is a character of its own; the story's attribute says which one it is.</summary>
    private void TakeFirstPet(LineGroupAppearanceChoice choice) => Director.SDM.SetAttribute(choice.CharName, FirstOption(choice).FileName ?? "");

    private LineOption FirstOption(LineGroupAppearanceChoice choice)
    {
        curIndex = Math.Max(0, choice.Options.FindIndex(static option => !ANTLRUtility.HasMetHideCondition(option)));
        return choice.Options[curIndex];
    }

    /// <summary>Whoever comes in next: the same character in the look on offer, another pet, or, at the last of some faces, the other gender.</summary>
    private CharacterBase? InitNextChar(LineGroupAppearanceChoice choice, CharacterBase leaving)
    {
        var parent = StoryScene.CharacterParentNormal;
        CharacterBase? next;
        if (choice.LookPart == Pet)
        {
            Director.SDM.SetAttribute(choice.CharName, choice.Options[curIndex].FileName ?? "");
            next = CharacterBase.CreateView(Director.StoryCode, CharacterStorage.TransAppearanceName(choice.CharName), parent);
        }
        else if (OtherGender(choice, leaving) is { } appearance)
        {
            next = CharacterBase.CreateView(Director.StoryCode, appearance, parent);
            if (next is not null)
                ChangeCharacterAppearanceUsingClosetData(next, appearance);
        }
        else
        {
            next = CharacterBase.CreateView(Director.StoryCode, leaving, parent);
            next?.ChangeLook(leaving);
        }
        if (next is null)
            return null;
        if (choice.LookPart != Pet)
            ChangeCharacterAppearanceUsingOptionData(next, choice.LookPart, choice.Options[curIndex]);
        (next.Object.LocalPosition, next.Object.LocalScale) = (leaving.Object.LocalPosition, leaving.Object.LocalScale);
        next.Object.SetActive(true);
        next.ChangeEmotion(leaving.CurEmotion);
        return next;
    }

    /// <summary>The appearance to show where the reader may switch the gender by the last face; null everywhere else.</summary>
    private string? OtherGender(LineGroupAppearanceChoice choice, CharacterBase leaving)
    {
        if (!choice.EndsWithOtherGender || leaving.CharName is not [.., '_', 'M' or 'F'])
            return null;
        var chosen = Director.SDM.GetGenderChoice(choice.CharName);
        var other = chosen == CommandConstants.MALE ? CommandConstants.FEMALE : CommandConstants.MALE;
        return $"{choice.CharName}_{(curIndex < choice.Options.Count - 1 ? chosen : other)}";
    }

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
