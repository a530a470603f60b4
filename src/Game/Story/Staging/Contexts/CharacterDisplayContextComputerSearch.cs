using System.Numerics;

/// <summary>A search on a computer. Whoever searches stands there, and nobody else, whoever speaks.</summary>
public sealed class CharacterDisplayContextComputerSearch : CharacterDisplayContextBase
{
    private LineGroupComputerSearch? search;
    private CharacterBase? curChar;

    public override bool KeepsPeople => true;

    private static CameraManager Cameras => StoryDisplayManager.Instance.CamManager;

    public override Tween OnEnter(LineComponent line)
    {
        OnInstantEnter(line);
        return new Sequence();
    }

    public override void OnInstantEnter(LineComponent line)
    {
        search = line as LineGroupComputerSearch;
        Cameras.DoComputerSearchZoom(0);
        DisplayCharacter(search);
    }

    public override Tween OnExit()
    {
        OnInstantExit();
        return new Sequence();
    }

    public override void OnInstantExit()
    {
        Cameras.DoRecoveryImmediately();
        HideCharacter();
    }

    public override void OnBodyChanged() => DisplayCharacter(search);

    public override Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom)
    {
        Cameras.DoComputerSearchZoom(0);
        if (curChar.Alive())
            StoryDirector.Instance.ScriptInterpreter.CacheLineManager.ShowCharacterEffect(curChar.CharName);
        DisplayCharacter(search);
        return new Sequence();
    }

    public override void StartChangeEmotion(LineDialogue ld)
    {
        if (!ld.IsCenterDialogue && curChar.Alive())
            curChar.ChangeEmotionWithAnimation(ld.Emotion);
    }

    /// <summary>Whoever searches.</summary>
    public void DisplayCharacter(LineGroupComputerSearch? group)
    {
        if (group is not { UserID: { Length: > 0 } user })
            return;
        HideCharacter();
        // Whose body they have by now.
        CharDisplayManager.DisplayCharacter(CharDisplayManager.CharacterStorage.TryGetAppearanceNameByIDName(user));
        curChar = CharDisplayManager.CharacterStorage.GetCharacterByIDName(user);
        if (curChar is null)
            return;
        (curChar.Object.LocalScale, curChar.Object.Position) = (Vector2.One, default);
        curChar.ChangeEmotion(CommandConstants.LOW_DEFAULT);
    }

    private void HideCharacter()
    {
        if (curChar.Alive())
            curChar.Object.SetActive(false);
    }
}
