using System.Numerics;
using Quorvel;

/// <summary>A broadcast: whoever is in the picture stands there, speaking or not.</summary>
public sealed class CharacterDisplayContextTV : CharacterDisplayContextBase
{
    private readonly List<CharacterBase> curCharList = [];

    /// <summary>The last ones that were made in this picture.</summary>
    private readonly Dictionary<string, string> faces = [];

    private IReadOnlyList<TVCharacter> broadcast = [];
    private bool isOnAir;

    public override bool KeepsPeople => true;

    private static CameraManager Cameras => StoryDisplayManager.Instance.CamManager;

    protected override void OnEnable() => Screen.Resized += Fit;

    protected override void OnDisable() => Screen.Resized -= Fit;

    public override Tween OnEnter(LineComponent line)
    {
        OnInstantEnter(line);
        return new Sequence();
    }

    public override void OnInstantEnter(LineComponent line)
    {
        Cameras.DoTVZoom(0);
        ChangeChangeTVScene((line as LineGroupTV)?.CharList ?? []);
    }

    public override Tween OnExit()
    {
        OnInstantExit();
        return new Sequence();
    }

    public override void OnInstantExit()
    {
        Cameras.DoRecoveryImmediately();
        Cameras.Rest();
        HideCharacters();
    }

    /// <summary>Another picture, with these people in it and nobody else.</summary>
    public void ChangeChangeTVScene(IReadOnlyList<TVCharacter> characters)
    {
        broadcast = characters;
        faces.Clear();
        ShowCharacters();
    }

    /// <summary>Something else had the stage: a look to choose, another place.</summary>
    public override void ResetLocalCharacterRecords() => isOnAir = false;

    /// <summary>Who isn't on air comes with the next line, which frames the picture anew.</summary>
    public override void OnBodyChanged()
    {
        if (isOnAir)
            ShowCharacters();
    }

    public override Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom)
    {
        if (!isOnAir)
        {
            Cameras.DoRecoveryImmediately();
            Cameras.Rest();
            Cameras.DoTVZoom(0);
            ShowCharacters();
        }
        foreach (var character in curCharList)
            StoryDirector.Instance.ScriptInterpreter.CacheLineManager.ShowCharacterEffect(character.CharName);
        return new Sequence();
    }

    public override void StartChangeEmotion(LineDialogue ld)
    {
        if (!ld.IsCenterDialogue && !string.IsNullOrEmpty(ld.Emotion))
            Find(ld)?.ChangeEmotionWithAnimation(faces[ld.IDName] = ld.Emotion);
    }

    public override void InstantDisplayDialogue(LineDialogue ld) => Find(ld)?.ChangeEmotion(faces[ld.IDName] = ld.Emotion);

    private CharacterBase? Find(LineDialogue ld) => curCharList.Find(character => character.Alive() && character.CharName == ld.IDName);

    private void ShowCharacters()
    {
        HideCharacters();
        curCharList.Clear();
        foreach (var shown in broadcast)
        {
            // Whose body they have by now.
            CharDisplayManager.DisplayCharacter(CharDisplayManager.CharacterStorage.TryGetAppearanceNameByIDName(shown.charName));
            if (CharDisplayManager.CharacterStorage.GetCharacterByIDName(shown.charName) is not { } character)
                continue;
            character.ChangeEmotion(faces.GetValueOrDefault(character.CharName, CommandConstants.LOW_DEFAULT));
            character.Object.LocalScale = new Vector2(shown.charPosition == TVCharPosition.Right ? -1 : 1, 1);
            character.Object.Position = SpecialContextSettings.Current.GetTVCharPosition(shown.charPosition)?.Position ?? default;
            curCharList.Add(character);
        }
        isOnAir = true;
    }

    private static void Fit() => Cameras.FitTV();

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
