using System.Numerics;

/// <summary>A search on a computer. Whoever searches stands there, and nobody else, whoever speaks.</summary>
public sealed class CharacterDisplayContextComputerSearch : CharacterDisplayContextBase
{
    private string userID = "";
    private CharacterBase? curChar;

    private static CameraManager Cameras => StoryDisplayManager.Instance.CamManager;

    public override Tween OnEnter(LineComponent line)
    {
        OnInstantEnter(line);
        return new Sequence();
    }

    public override void OnInstantEnter(LineComponent line)
    {
        userID = (line as LineGroupComputerSearch)?.UserID ?? "";
        Cameras.DoComputerSearchZoom(0);
        ShowUser();
    }

    public override Tween OnExit()
    {
        OnInstantExit();
        return new Sequence();
    }

    public override void OnInstantExit()
    {
        Cameras.DoRecoveryImmediately();
        if (curChar.Alive())
            curChar.Object.SetActive(false);
    }

    public override Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom)
    {
        Cameras.DoComputerSearchZoom(0);
        if (curChar.Alive())
            StoryDirector.Instance.ScriptInterpreter.CacheLineManager.ShowCharacterEffect(curChar.CharName);
        ShowUser();
        return new Sequence();
    }

    public override void StartChangeEmotion(LineDialogue ld)
    {
        if (!ld.IsCenterDialogue && curChar.Alive())
            curChar.ChangeEmotionWithAnimation(ld.Emotion);
    }

    private void ShowUser()
    {
        if (userID == "")
            return;
        CharDisplayManager.DisplayCharacter(userID);
        curChar = CharDisplayManager.CharacterStorage.GetCharacterByIDName(userID);
        if (curChar is null)
            return;
        (curChar.Object.LocalScale, curChar.Object.Position) = (Vector2.One, default);
        curChar.ChangeEmotion(CommandConstants.LOW_DEFAULT);
    }
}
