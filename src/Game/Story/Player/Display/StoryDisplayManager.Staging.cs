using Quorvel;

// Cameras, backgrounds, effects, looks, and what telephones and letters add.
public partial class StoryDisplayManager
{
    /// <summary>Empty before the first background.</summary>
    public virtual string CurSceneName => BGManager.CurSceneName();

    /// <summary>A wider shot is taken at once, a closer one with the next dialogue line.</summary>
    public virtual void DOModelZoom(LineModelZoom line, Action? onDone)
    {
        var shots = Interpreter.CacheLineManager;
        if (!shots.IsEnlarge(line.Size))
        {
            shots.AddCacheLine(line);
            onDone?.Invoke();
            return;
        }
        shots.ClearModelZooms();
        tweenRecorder.Clear();
        CamManager.DoModelZoom(line.Size, line.ZoomType);
        Record(new Sequence().AppendCallback(InThisReading(UIManager.CloseAllUI)).AppendInterval(CamManager.GetDOModelZoomTime())
            .AppendCallback(InThisReading(onDone)));
    }

    public virtual void InstantModelZoom(LineModelZoom line) => Interpreter.CacheLineManager.AddCacheLine(line);

    public virtual void DoModelZoomImmediately(ModelZoom zoomSize, ModelZoomType zoomType)
    {
        Interpreter.CacheLineManager.ClearModelZooms();
        CamManager.DoModelZoomImmediately(zoomSize, zoomType, 0);
    }

    public virtual void DOCameraMove(LineCameraMove line, Action? onDone)
    {
        UIManager.ResetDialogFlow();
        Record(StageClearing().Append(CamManager.DOMove(line)).OnComplete(InThisReading(onDone)));
    }

    public virtual void InstantCameraMove(LineCameraMove line)
    {
        CharManager.ClearStage();
        InstantTurn(CameraMoveDirection.Center);
        CamManager.InstantMove(line, BGManager.PanelSize);
    }

    public virtual void DOCameraZoom(LineCameraZoom line, Action? onDone) =>
        Record(new Sequence().AppendCallback(InThisReading(UIManager.ResetDialogFlow)).Append(StageClearing())
            .Append(CamManager.DoCameraZoom(line, isInstant: false)).OnComplete(InThisReading(onDone)));

    public virtual void InstantCameraZoom(LineCameraZoom line)
    {
        UIManager.ResetDialogFlow();
        CharManager.ClearStage();
        CamManager.InstantCameraZoom(line);
    }

    public Tween DoWholeBodyZoom() => CamManager.DoWholeBodyZoom();

    public void DisplayCompleteViewCharZoom() => CamManager.DoCompleteViewCharZoom();

    // Backgrounds

    public virtual void RefreshBG(LineScene line, Action? onDone)
    {
        tweenRecorder.Clear();
        Record(BGManager.UpdateBG(line, InThisReading(() =>
        {
            UIManager.CloseAllUI();
            onDone?.Invoke();
        })));
    }

    public virtual void InstantRefreshBG(LineScene line) => BGManager.InstantRefreshBG(line);

    public virtual void ChangeSceneAnim(LineChangeSceneAnim line) => BGManager.ChangeSceneAnim(line.AnimName ?? "", line.SceneName ?? "");

    public virtual void InstantChangeSceneAnim(LineChangeSceneAnim line) => BGManager.ChangeSceneAnim(line.AnimName ?? "", line.SceneName ?? "", isInstant: true);

    public virtual void ChangeTVScene(LineChangeTVScene line, Action? onDone) => RefreshBG(TVScene(line), () =>
    {
        ChangeBroadcast(line);
        onDone?.Invoke();
    });

    /// <summary>Changes only what the broadcast shows: its place stands already.</summary>
    public virtual void InstantChangeTVScene(LineChangeTVScene line)
    {
        UIManager.ChangeChangeTVScene(line.Item, line.CharList);
        CharManager.ChangeChangeTVScene(line.CharList);
    }

    // Effects, clips and animated backgrounds

    /// <summary>Closes all widgets and sends the characters away.</summary>
    public virtual void DOClearAllDisplay(Action? onDone)
    {
        UIManager.CloseAllUI();
        ClearStage(onDone);
    }

    public virtual void AddScreenEffect(LineEffect line, Action? onDone) => AddEffect(line, onDone);

    public virtual void AddFrontCharScreenEffect(LineEffect line, Action? onDone) => AddEffect(line, onDone);

    public virtual void AddSceneEffect(LineEffect line, Action? onDone) => AddEffect(line, onDone);

    public virtual void InstantAddScreenEffect(LineEffect line, Action? onDone) => EffectManager.AddScreenEffect(line, onDone);

    public virtual void InstantAddFrontCharScreenEffect(LineEffect line, Action? onDone) => EffectManager.AddFrontCharScreenEffect(line, onDone);

    public virtual void InstantAddSceneEffect(LineEffect line, Action? onDone) => EffectManager.AddSceneEffect(line, onDone);

    /// <summary>Held back until the character comes on stage.</summary>
    public virtual void AddCharacterEffect(LineEffect line, Action? onDone)
    {
        Interpreter.CacheLineManager.AddCacheLine(line);
        onDone?.Invoke();
    }

    public virtual void RemoveEffect(LineEffect line, Action? onDone)
    {
        Interpreter.CacheLineManager.ForgetEffect(line.FixedEffectName);
        EffectManager.RemoveEffect(line);
        onDone?.Invoke();
    }

    public virtual void ChangeFXAnim(LineChangeFxAnim line) => EffectManager.ChangeSceneEffect(line);

    /// <summary>Raises <see cref="CGEndEvent"/> when the story may go on.</summary>
    public virtual void PlayCG(LinePlayCG line) => DOClearAllDisplay(() => EffectManager.PlayCG(line));

    public virtual void AddAnimBackground(LineGroupAnim group, Action? onDone)
    {
        CharManager.InstantHideAllCharacters();
        UIManager.ResetDialogFlow();
        EffectManager.AddAnimBackground(group, InThisReading(onDone));
    }

    public virtual void InstantAddAnimBackground(LineGroupAnim group) => EffectManager.InstantAddAnimBackground(group);

    public virtual void RemoveAnimBackground(Action? onDone) => EffectManager.RemoveAnimBackground(onDone);

    public virtual void PlayAnimState(LinePlayAnimState line, Action? onDone) => EffectManager.PlayAnimState(line.StateName, InThisReading(onDone));

    public virtual void InstantPlayAnimState(LinePlayAnimState line) => EffectManager.InstantPlayAnimState(line.StateName);

    // Characters and what they wear

    public virtual void ChangeDefaultEmotion(LineChangeDefaultEmotion line) => CharManager.ChangeDefaultEmotion(line.IDName, line.Emotion);

    public virtual void InstantChangeDefaultEmotion(LineChangeDefaultEmotion line) => ChangeDefaultEmotion(line);

    public virtual bool IsCharacterWearing(string clothes) => CharManager.IsWearing(clothes);

    /// <summary>The line ends when the reader has seen it.</summary>
    public virtual void DisplayShowAppearance(LineShowAppearance line)
    {
        UIManager.CloseAllUI();
        new Sequence().Append(CharManager.DOMoveOutCurChar()).OnComplete(AtThisLine(() =>
        {
            CharManager.DisplayShowAppearance(line);
            UIManager.DisplayShowAppearance(line);
        }));
    }

    public virtual void InstantShowAppearance(LineShowAppearance line)
    {
        UIManager.CloseAllUI();
        CharManager.InstantHideAllCharacters();
        CharManager.InstantChangeAppearance(line.Look.Of(line.CharName));
    }

    public virtual void CloseShowAppearance()
    {
        CharManager.InstantHideAllCharacters();
        UIManager.CloseAllUI();
        CamManager.DoRecoveryImmediately();
    }

    public virtual void EndShowAppearance(LineGroupShowAppearance group, Action? onDone)
    {
        tweenRecorder.Clear();
        UIManager.CloseAllUI();
        Record(new Sequence().Append(CharManager.DOMoveOutCurChar()).AppendCallback(InThisReading(() =>
        {
            CharManager.RevertCachedAppearance(group.CharName);
            CharManager.InstantHideAllCharacters();
            // Without a line inside, the cameras still show the whole figure.
            CamManager.DoRecoveryImmediately();
            onDone?.Invoke();
        })));
    }

    public virtual void InstantEndShowAppearance(LineGroupShowAppearance group)
    {
        UIManager.CloseAllUI();
        CharManager.InstantHideAllCharacters();
        CharManager.RevertCachedAppearance(group.CharName);
    }

    public virtual void InitLookChoice(LineGroupLookChoice group, Action? onDone)
    {
        UIManager.ResetDialogFlow();
        new Sequence().Append(CharManager.DOMoveOutCurChar()).OnComplete(InThisReading(() =>
        {
            CharManager.InitLookChoice(group);
            if (group.CharName == CommandConstants.MC)
                CharManager.TurnRightCurChar(group.CharName);
            else
                CharManager.TurnLeftCurChar(group.CharName);
            FrameFirstChoice(group);
            onDone?.Invoke();
        }));
    }

    public virtual void InstantInitLookChoice(LineGroupLookChoice group)
    {
        CharManager.InstantHideAllCharacters();
        CharManager.InitLookChoice(group);
        UIManager.ResetDialogFlow();
        FrameFirstChoice(group);
    }

    /// <summary>The pick comes back as <see cref="ConfirmAppearanceChoiceEvent"/>.</summary>
    public virtual void DisplayAppearanceChoice(LineGroupAppearanceChoice group)
    {
        UIManager.ResetDialogFlow();
        CharManager.SetLineGroupAppearanceChoice(group);
        if (group.IsFirst)
        {
            DOFirstAppearanceChoiceAnim(group);
            return;
        }
        CharManager.InitAppearanceChoice();
        ShowAppearanceChoiceUI(group);
    }

    public Tween DOFirstAppearanceChoiceAnim(LineGroupAppearanceChoice group) => new Sequence().AppendCallback(AtThisLine(() =>
    {
        CamManager.InstantCentralizeSceneCamera();
        if (group.LookPart == CharacterRuntimeConstants.Pet)
            CharManager.InitPetChoice();
        else
            CharManager.InitAppearanceChoice();
        CharManager.DisplayCharacter(group.CharName);
        CharManager.FadeInChar(CharManager.CharacterStorage.GetCharacterByAppearanceName(group.CharName, initIfNotExists: true),
            LookChoiceSettings.Current.CharacterFadeInDuration);
        if (group.LookPart == CharacterRuntimeConstants.WholeBody)
            CharManager.WholeBodyChoiceStartEmotion();
        ShowAppearanceChoiceUI(group);
    }));

    public void ShowAppearanceChoiceUI(LineGroupAppearanceChoice group)
    {
        if (group.LookPart == CharacterRuntimeConstants.WholeBody)
            UIManager.InitWholeBodyChoice(group);
        else if (group.LookPart == CharacterRuntimeConstants.Pet)
            UIManager.InitPetChoice(group);
        else
            UIManager.InitAppearanceChoice(group);
        CharManager.TurnToChoice(group);
    }

    public virtual void InstantDisplayAppearanceChoice(LineGroupAppearanceChoice group) => UIManager.CloseAllUI();

    /// <summary>The next look passes by.</summary>
    public Tween RefreshAppearanceChoice(ChoiceDirection direction) => CharManager.DOToggleAppearanceChoiceLook(direction);

    /// <summary>The character smiles at the look that was taken.</summary>
    public Tween LookChoiceShowEmotion(float delay) => Tweens.Call(delay, InThisReading(CharManager.LookChoiceShowEmotion));

    public virtual void EndAppearanceChoice()
    {
        UIManager.CloseCurDialogue();
        CharManager.InstantHideAllCharacters();
    }

    public virtual void EndLookChoice(Action? action, bool shouldRestart, string charName)
    {
        tweenRecorder.Clear();
        var fadeOut = CharManager.FadeOutChar(charName, LookChoiceSettings.Current.CharacterFadeOutDuration);
        Record(new Sequence().Append(fadeOut).AppendCallback(InThisReading(() =>
        {
            CamManager.InstantCentralizeSceneCamera();
            CamManager.InstantRevertCharCameraZoom();
            CharManager.EndLookChoice(shouldRestart);
            action?.Invoke();
        })));
    }

    public virtual bool InstantEndLookChoice(Action? action, bool shouldRestart)
    {
        CamManager.InstantRevertCharCameraZoom();
        CharManager.EndLookChoice(shouldRestart);
        action?.Invoke();
        return true;
    }

    // Telephones, feeds and letters

    public virtual void ChangePhoneCallType(LineChangePhoneCallType line) => UIManager.ChangePhoneCallType(line.ShowType, line.DisplayName, line.Avatar);

    public virtual void ChangeChatType(LineChangeChatType line) => UIManager.ChangeChatType(line.ShowType, line.DisplayName, line.Avatar);

    /// <summary>The line ends when the reader has seen the picture.</summary>
    public virtual void DisplayChatImage(LineSendImage line) => UIManager.DisplayChatImage(line);

    public virtual void InstantDisplayChatImage(LineSendImage line) => UIManager.InstantDisplayChatImage(line);

    /// <summary>The line ends when its text is written.</summary>
    public virtual void DisplayWriteLetterDialogue(LineLetterDialogue line)
    {
        UIManager.AddWriteLetter(line);
        CharManager.TryMoveOutCharacter();
    }

    /// <summary>The line ends at the next tap.</summary>
    public virtual void DisplayComment(LineAddComment line)
    {
        UIManager.DisplayComment(line);
        CharManager.TryMoveOutCharacter();
    }

    public virtual void InstantDisplayComment(LineAddComment line) => UIManager.InstantDisplayComment(line);

    /// <summary>The line ends at the next tap.</summary>
    public virtual void DisplayTweet(LineAddTweet line)
    {
        UIManager.DisplayTweet(line);
        CharManager.TryMoveOutCharacter();
    }

    public virtual void InstantDisplayTweet(LineAddTweet line) => UIManager.InstantDisplayTweet(line);

    private static LineScene TVScene(LineChangeTVScene line) => new() { SceneName = line.Scene, switchType = line.SwitchType };

    private void ChangeBroadcast(LineChangeTVScene line)
    {
        CamManager.DoTVZoom(0);
        InstantChangeTVScene(line);
    }

    private void AddEffect(LineEffect line, Action? onDone) => DOClearAllDisplay(() => EffectManager.AddEffect(line, onDone));

    /// <summary>The character's camera begins where the first choice needs it.</summary>
    private void FrameFirstChoice(LineGroupLookChoice group)
    {
        if (group.AppearanceChoices.FirstOrDefault() is not { } first)
            return;
        CamManager.InstantZoomTo(first.LookPart == CharacterRuntimeConstants.Accessory
            ? ZoomSettings.Current.GetAccessoryScalingData(first.AcessoryScale)
            : ZoomSettings.Current.GetScalingData(StoryUtility.GetZoomType(first.LookPart)));
    }
}
