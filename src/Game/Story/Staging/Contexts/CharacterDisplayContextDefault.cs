using System.Numerics;
using Quorvel;
using Quorvel.CoreUtil;

/// <summary>Plain reading: speakers come in from their side, stand there, and are replaced or leave as the dialogue goes on.</summary>
public class CharacterDisplayContextDefault : CharacterDisplayContextBase
{
    private const int LEFT = -1, RIGHT = 1;

    protected CharacterMovementData movementData = new();

    /// <summary>Who speaks, or spoke last.</summary>
    protected CharacterBase? curChar;

    private Sequence? staging;

    protected static StoryDisplayManager Display => StoryDisplayManager.Instance;

    /// <summary>A share of the way to the window's edge.</summary>
    private static float StandingPosition =>
        ShotSizeSettings.Current.ModelZoomFullStandingPosCoefficient * ZoomSettings.Current.CharacterCameraOrthosize / ScreenUtil.HWRatio;

    protected override void OnEnable() => Screen.Resized += FollowEdge;

    protected override void OnDisable() => Screen.Resized -= FollowEdge;

    public override Tween OnExit()
    {
        var leaving = DOMoveOutCurChar();
        ResetLocalCharacterRecords();
        return leaving;
    }

    public override void OnInstantExit()
    {
        CharDisplayManager.InstantHideAllCharacters();
        ResetLocalCharacterRecords();
    }

    public override void ResetLocalCharacterRecords() => curChar = null;

    public override void StartChangeEmotion(LineDialogue ld)
    {
        if (!ld.IsCenterDialogue && curChar.Alive())
            curChar.ChangeEmotionWithAnimation(ld.Emotion);
    }

    /// <summary>On the side where the line had them come in. Whoever stands there already stays there.</summary>
    public override void InstantDisplayDialogue(LineDialogue ld)
    {
        var earlier = curChar;
        PrepareCurChar(ld);
        if (curChar is null)
            return;
        if (curChar != earlier)
            curChar.Object.LocalPosition = new Vector3(charStandingPos * (int)ld.EnterPosition, curChar.Object.LocalPosition.Y, 0);
        curChar.ChangeEmotion(ld.Emotion);
        curChar.Alpha = 1;
        curChar.OpenEffects();
    }

    public override Tween DOMoveOutCurChar()
    {
        if (!curChar.Alive() || !curChar.Object.ActiveSelf)
        {
            curChar = null;
            return new Sequence();
        }
        var (leaving, move) = (curChar, movementData.MoveOutData);
        return new Sequence()
            .Append(leaving.Object.MoveLocalXTo(move.Distance * SideOf(leaving), move.Duration))
            .InsertCallback(0, leaving.CloseEffects)
            .Insert(0, CharDisplayManager.DOFadeOutChar(leaving, move.Duration))
            .OnComplete(() =>
            {
                if (curChar == leaving)
                    curChar = null;
            });
    }

    public override Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom)
    {
        Display.CamManager.DOSwitchCharacterCameraAnimation(ld, CharacterDialogSettings.Current.CameraMoveLeftToCenterDuration);
        IsMoveOver = false;
        CustomDebugControl.Log("[TrackLock] START DOInitDialogue" + ld);
        movementData.Refresh(modelZoom);
        Display.IsInDialogTween = true;

        var sequence = staging = new Sequence();
        if (curChar.Alive())
            Display.EffectManager.RemoveStateEffect(curChar.CharName, curChar.State);
        if (ld.IsCenterDialogue)
            sequence.Append(DOMoveOutCurChar()).AppendCallback(ResetLocalCharacterRecords)
                .Insert(movementData.CamDelaySideToMiddle, Turn(movementData.CamMoveLeftToCenterDuration));
        else if (!curChar.Alive())
        {
            PrepareCurChar(ld);
            sequence.Append(DOMoveInChar((int)ld.EnterPosition))
                .Insert(movementData.CamDelayMiddleToSide, Turn(movementData.CamMoveLeftToCenterDuration));
        }
        else if (CharDisplayManager.CharacterStorage.TryGetAppearanceNameByIDName(ld.IDName) != curChar.CharName)
        {
            MoveOutPrevChar(curChar);
            PrepareCurChar(ld);
            sequence.AppendInterval(movementData.SwitchCharMoveInDelay).Append(DOMoveInChar((int)ld.EnterPosition))
                .Insert(movementData.CamDelayLeftToRight, Turn(movementData.CamMoveLeftToRightDuration));
        }
        else
            FreshCurChar(ld);

        return sequence
            .AppendCallback(() =>
            {
                IsMoveOver = true;
                FollowEdge();
                StoryDirector.Instance.ScriptInterpreter.CacheLineManager.ShowCharacterEffect(ld.IDName);
                Display.EffectManager.ShowCharacterState(ld);
            })
            .OnComplete(() => Display.IsInDialogTween = false)
            .OnKill(() =>
            {
                // A move that was broken off must not lock the reader's taps.
                if (staging != sequence)
                    return;
                IsMoveOver = true;
                Display.IsInDialogTween = false;
            });

        Tween Turn(float seconds) => Display.PlaySwitchCharacterCameraAnimation(ld, seconds);
    }

    /// <summary>Whoever is still on the way is moved at its end.</summary>
    private void FollowEdge()
    {
        if (!IsMoveOver || !curChar.Alive() || charStandingPos == StandingPosition)
            return;
        curChar.Object.LocalPosition = curChar.Object.LocalPosition with { X = curChar.Object.LocalPosition.X * StandingPosition / charStandingPos };
        charStandingPos = StandingPosition;
    }

    private static int SideOf(CharacterBase character) => character.Object.LocalScale.X < 0 ? RIGHT : LEFT;

    protected void PrepareCurChar(LineDialogue ld)
    {
        var name = StoryDirector.Instance.StoryConfig?.IgnoreCheckCharacter.Contains(ld.IDName) == true ? CharacterBase.EmptyCharacter : ld.IDName;
        TakeCurChar(name);
        if (curChar is null)
            return;
        // The character may be back before it was quite gone.
        Tweens.KillTarget(curChar);
        if (name == CharacterBase.EmptyCharacter)
            return;
        curChar.ChangeEmotion(curChar.DefaultEmotion);
        UpdateDisplay(curChar, ld);
        curChar.State = ld.CharacterState;
    }

    /// <summary>Whoever speaks from the other side now turns around where it stands.</summary>
    protected void FreshCurChar(LineDialogue ld)
    {
        TakeCurChar(ld.IDName);
        if (curChar is not null)
            UpdateDisplay(curChar, ld);
    }

    private void TakeCurChar(string idName)
    {
        CharDisplayManager.InitCharacter(idName);
        curChar = CharDisplayManager.CharacterStorage.GetCharacterByIDName(idName);
        if (curChar is null)
            return;
        charStandingPos = StandingPosition;
        curChar.Object.LocalPosition = curChar.Object.LocalPosition with { Y = GlobalSettings.Current.characterDisplayOffsetY };
    }

    protected static void UpdateDisplay(CharacterBase character, LineDialogue ld)
    {
        switch (ld.DisplayMode)
        {
            case DialogueDisplayMode.Invisible:
                character.SetInvisible();
                break;
            case DialogueDisplayMode.Silhouette:
                character.ShowSilhouette();
                break;
            default:
                if (character.IsSilhouetteMode)
                    character.TurnOffSilhouette();
                character.ShowNormal();
                break;
        }
        character.Object.LocalScale = new Vector2(ld.EnterPosition == DialoguePosition.Right ? -1 : 1, 1);
    }

    protected Sequence DOMoveInChar(int direction)
    {
        if (curChar is not { } coming)
            return new Sequence();
        var move = movementData.MoveInData;
        coming.Object.LocalPosition = new Vector3(move.Distance * direction, coming.Object.LocalPosition.Y, 0);
        return new Sequence()
            .Append(CharDisplayManager.FadeInChar(coming, move.Duration).OnComplete(coming.OpenEffects))
            .Insert(0, coming.Object.MoveLocalXTo(charStandingPos * direction, move.Duration).Ease(move.Curve));
    }

    /// <summary>On a timeline of its own: the next speaker comes in meanwhile.</summary>
    protected void MoveOutPrevChar(CharacterBase leaving)
    {
        var move = movementData.MoveOutData;
        new Sequence().AppendInterval(move.Delay)
            .Append(leaving.Object.MoveLocalXTo(move.Distance * SideOf(leaving), move.Duration).Ease(move.Curve))
            .InsertCallback(0, leaving.CloseEffects)
            .Insert(0, CharDisplayManager.DOFadeOutChar(leaving, move.Duration))
            .OnComplete(() => leaving.Object.SetActive(false))
            .For(leaving);
    }
}
