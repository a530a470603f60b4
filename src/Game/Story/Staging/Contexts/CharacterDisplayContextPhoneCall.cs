using Quorvel;

/// <summary>A telephone call. Whoever speaks is elsewhere; only thoughts and questions have somebody on stage.</summary>
public sealed class CharacterDisplayContextPhoneCall : CharacterDisplayContextDefault
{
    public override Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom)
    {
        if (ld.TalkingMode == CommandConstants.THINK)
            return base.DODialogueCharacterMove(ld, modelZoom);
        CustomDebugControl.Log("[TrackLock] START DOInitDialogue" + ld);
        return new Sequence().Append(DOMoveOutCurChar()).AppendCallback(ResetLocalCharacterRecords);
    }

    /// <summary>The cameras stay as they are.</summary>
    public override Tween DOChoiceDialogueCharacterMove(LineGroupChoice lgc, ModelZoom modelZoom)
    {
        if (lgc.PromptLine is not { } ld)
            return new Sequence();
        CustomDebugControl.Log("[TrackLock] START DOInitDialogue" + ld);
        movementData.Refresh(modelZoom);
        var sequence = new Sequence();
        if (curChar.Alive())
            Display.EffectManager.RemoveStateEffect(curChar.CharName, curChar.State);
        if (ld.IsCenterDialogue)
            sequence.Append(DOMoveOutCurChar()).AppendCallback(ResetLocalCharacterRecords);
        else if (!curChar.Alive())
        {
            PrepareCurChar(ld);
            sequence.Append(DOMoveInChar((int)ld.EnterPosition));
        }
        else if (CharDisplayManager.CharacterStorage.TryGetAppearanceNameByIDName(ld.IDName) != curChar.CharName)
        {
            MoveOutPrevChar(curChar);
            PrepareCurChar(ld);
            sequence.AppendInterval(movementData.SwitchCharMoveInDelay).Append(DOMoveInChar((int)ld.EnterPosition));
        }
        return sequence.AppendCallback(() =>
        {
            StoryDirector.Instance.ScriptInterpreter.CacheLineManager.ShowCharacterEffect(ld.IDName);
            Display.EffectManager.ShowCharacterState(ld);
        });
    }
}
