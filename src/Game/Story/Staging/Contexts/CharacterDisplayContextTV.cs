using System.Numerics;
using Quorvel;

/// <summary>A broadcast: whoever is in the picture stands there, speaking or not.</summary>
public sealed class CharacterDisplayContextTV : CharacterDisplayContextBase
{
    private readonly List<CharacterBase> curCharList = [];

    protected override void OnEnable() => Screen.Resized += Fit;

    protected override void OnDisable() => Screen.Resized -= Fit;

    public override Tween OnEnter(LineComponent line)
    {
        OnInstantEnter(line);
        return new Sequence();
    }

    public override void OnInstantEnter(LineComponent line)
    {
        StoryDisplayManager.Instance.CamManager.DoTVZoom(0);
        ChangeChangeTVScene((line as LineGroupTV)?.CharList ?? []);
    }

    public override Tween OnExit()
    {
        OnInstantExit();
        return new Sequence();
    }

    public override void OnInstantExit()
    {
        StoryDisplayManager.Instance.CamManager.DoRecoveryImmediately();
        HideCharacters();
    }

    /// <summary>Another picture, with these people in it and nobody else.</summary>
    public void ChangeChangeTVScene(IReadOnlyList<TVCharacter> characters)
    {
        HideCharacters();
        curCharList.Clear();
        foreach (var shown in characters)
        {
            // Whose body they have by now.
            CharDisplayManager.DisplayCharacter(CharDisplayManager.CharacterStorage.TryGetAppearanceNameByIDName(shown.charName));
            if (CharDisplayManager.CharacterStorage.GetCharacterByIDName(shown.charName) is not { } character)
                continue;
            character.ChangeEmotion(CommandConstants.LOW_DEFAULT);
            character.Object.LocalScale = new Vector2(shown.charPosition == TVCharPosition.Right ? -1 : 1, 1);
            character.Object.Position = SpecialContextSettings.Current.GetTVCharPosition(shown.charPosition)?.Position ?? default;
            curCharList.Add(character);
        }
    }

    public override Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom)
    {
        foreach (var character in curCharList)
            StoryDirector.Instance.ScriptInterpreter.CacheLineManager.ShowCharacterEffect(character.CharName);
        return new Sequence();
    }

    public override void StartChangeEmotion(LineDialogue ld)
    {
        if (!ld.IsCenterDialogue && !string.IsNullOrEmpty(ld.Emotion))
            Find(ld)?.ChangeEmotionWithAnimation(ld.Emotion);
    }

    public override void InstantDisplayDialogue(LineDialogue ld) => Find(ld)?.ChangeEmotion(ld.Emotion);

    private CharacterBase? Find(LineDialogue ld) => curCharList.Find(character => character.Alive() && character.CharName == ld.IDName);

    private static void Fit() => StoryDisplayManager.Instance.CamManager.FitTV();

    private void HideCharacters()
    {
        foreach (var character in curCharList)
            if (character.Alive())
            {
                CharDisplayManager.HideCharacter(character);
                // On stage they stand at another height.
                character.Object.LocalPosition = CharacterStorage.GetTempCharacterOffsetPosition();
            }
    }
}
