using Quorvel;
using Quorvel.UI;

/// <summary>A video call: each half of the screen has its own person, and the one who speaks comes closer.</summary>
public sealed class CharacterDisplayContextVideoCall : CharacterDisplayContextDefault
{
    private CharacterBase? bottomChar, topChar;

    public override Tween OnEnter(LineComponent line)
    {
        movementData = new CharacterMovementData();
        OnInstantEnter(line);
        return new Sequence();
    }

    public override void OnInstantEnter(LineComponent line)
    {
        if (Scene is { } scene)
            (bottomChar, topChar) = (scene.BottomChar, scene.TopChar);
    }

    public override Tween OnExit()
    {
        ShowMask(false);
        HideAsker();
        return new Sequence();
    }

    public override void OnInstantExit()
    {
        ShowMask(false);
        base.OnInstantExit();
    }

    public override void ResetLocalCharacterRecords()
    {
        if (Scene is null)
            bottomChar = topChar = null;
    }

    public override Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom)
    {
        HideAsker();
        IsMoveOver = false;
        ShowMask(ld.IsCenterDialogue);
        var speaker = HalfOf(ld.IDName);
        var sequence = new Sequence();
        if (speaker is not null && Scene is { } scene)
        {
            var isBottom = speaker == bottomChar;
            sequence.Append(scene.DoCharacterCameraZoom(isBottom)).Insert(0, scene.RevertCharacterCameraZoom(!isBottom));
            speaker.Object.SetActive(true);
        }
        return sequence.OnComplete(() => IsMoveOver = true);
    }

    public override Tween DOChoiceDialogueCharacterMove(LineGroupChoice lgc, ModelZoom modelZoom)
    {
        ShowMask(true);
        return lgc.PromptLine is { } prompt ? base.DODialogueCharacterMove(prompt, modelZoom) : new Sequence();
    }

    public override void StartChangeEmotion(LineDialogue ld)
    {
        if (!ld.IsCenterDialogue && !string.IsNullOrEmpty(ld.Emotion))
            HalfOf(ld.IDName)?.ChangeEmotionWithAnimation(ld.Emotion);
    }

    public override void InstantDisplayDialogue(LineDialogue ld)
    {
        if (HalfOf(ld.IDName) is not { } speaker)
            return;
        speaker.ChangeEmotion(ld.Emotion);
        Scene?.ShowSpeaker(speaker == bottomChar);
    }

    public override Tween DOMoveOutCurChar() => new Sequence();

    private static VideoSceneManager? Scene => VideoSceneManager.Instance;

    private static void ShowMask(bool shows) => TamberEventManager.Raise(new OpenMaskViewEvent(shows));

    /// <summary>Whoever asked the last question stood before the call.</summary>
    private void HideAsker()
    {
        if (curChar.Alive())
            curChar.SetInvisible();
    }

    /// <summary>Null for who isn't in the call.</summary>
    public CharacterBase? HalfOf(string idName)
    {
        var name = CharDisplayManager.CharacterStorage.TryGetAppearanceNameByIDName(idName);
        return bottomChar.Alive() && bottomChar.CharName == name ? bottomChar
            : topChar.Alive() && topChar.CharName == name ? topChar : null;
    }
}
