using Quorvel.UserData;

/// <summary>
/// The characters on stage and what they wear. Made anew by the display facade for each story scene. How speakers move is up to the
/// context of the present mode.
/// </summary>
public class CharacterDisplayManager
{
    private CharacterDisplayContextBase? curContext;

    public CharacterStorage CharacterStorage { get; } = new();

    /// <summary>The block whose looks are on offer.</summary>
    public LineGroupAppearanceChoice? lgAppearanceChoice { get; set; }

    public bool CharacterMoveOver => curContext?.IsMoveOver ?? true;

    // The context counts as long as it is held, even in the frame in which it was replaced: its way out is still to come.

    /// <summary>Makes the context the current one at once; the answer is its way in.</summary>
    public Tween OnEnterContext(CharacterDisplayContextBase context, LineComponent line)
    {
        curContext = context;
        return new Sequence().Append(context.OnEnter(line));
    }

    public Tween OnExitContext() => new Sequence().Append(curContext?.OnExit());

    public void OnInstantEnterContext(CharacterDisplayContextBase context, LineComponent line)
    {
        curContext = context;
        context.OnInstantEnter(line);
    }

    public void OnInstantExitContext() => curContext?.OnInstantExit();

    public Tween DOInitDialogue(LineDialogue line, ModelZoom modelZoom) =>
        curContext?.DODialogueCharacterMove(line, modelZoom) ?? new Sequence();

    public Tween DOInitChoiceDialogue(LineGroupChoice group, ModelZoom modelZoom) =>
        curContext?.DOChoiceDialogueCharacterMove(group, modelZoom) ?? new Sequence();

    public Tween DOMoveOutCurChar() => curContext?.DOMoveOutCurChar() ?? new Sequence();

    public void StartChangeEmotion(LineDialogue line) => curContext?.StartChangeEmotion(line);

    /// <summary>Only where a letter, a comment or a post takes the stage.</summary>
    public void TryMoveOutCharacter() { }

    public void ChangeChangeTVScene(IReadOnlyList<TVCharacter> characters) { }

    public virtual void InstantHideAllCharacters() => curContext?.ResetLocalCharacterRecords();

    /// <summary>Loads the character if need be, dressed as the reader left it.</summary>
    public void DisplayCharacter(string charName) { }

    /// <summary>From invisible to visible.</summary>
    public Tween FadeInChar(CharacterBase? character, float duration) => new Sequence();

    public Tween FadeOutChar(string charName, float duration) => new Sequence();

    public void TurnLeftCurChar(string charName) { }

    public void TurnRightCurChar(string charName) { }

    /// <summary>Where effects at this position ("Front", "Back") of the character go; null when it isn't loaded.</summary>
    public SceneObject? GetCharacterEffectTransform(string charName, string position) => null;

    public void DisplayShowAppearance(LineShowAppearance line) { }

    public virtual void InstantChangeAppearance(AppearanceData appearance) { }

    public virtual void InstantChangeAppearanceByTag(string charName, string tag) { }

    /// <summary>Puts on the character what the option at this index offers.</summary>
    public virtual void InstantChangeLook(LineGroupAppearanceChoice choice, int index) { }

    /// <summary>Forgets every character whose name contains this one.</summary>
    public virtual void ClearCharacter(string charName) => CharacterStorage.ClearCharacter(charName);

    /// <summary>Keeps the character's present look, to return to it.</summary>
    public virtual void CacheAppearance(string charName) { }

    public virtual void RevertCachedAppearance(string charName) { }

    /// <summary>From now on the character speaks with the other one's body.</summary>
    public virtual void ChangeBody(string charName, string bodyName) { }

    public virtual void ChangeDefaultEmotion(string charName, string emotion) { }

    /// <summary>Null for a character that was never on stage.</summary>
    public virtual AppearanceData? GetAppearanceData(string charName) => null;

    /// <summary>The faces that the character's art has to choose from.</summary>
    public virtual IReadOnlyList<string> GetFaces(string charName) => [];

    public virtual bool IsWearing(string clothes) => false;

    // Choices of looks: the options pass by like on a carousel.

    public void InitLookChoice(LineGroupLookChoice group) { }

    public void InitAppearanceChoice() { }

    public void InitPetChoice() { }

    public Tween DOToggleAppearanceChoiceLook(ChoiceDirection direction) => new Sequence();

    public void WholeBodyChoiceStartEmotion() { }

    public void LookChoiceShowEmotion() { }

    public void EndLookChoice(bool shouldRestart) { }
}
