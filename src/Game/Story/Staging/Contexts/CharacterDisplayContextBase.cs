/// <summary>
/// How the characters stand, enter and leave in one presentation mode. Lives on the display facade's object from one change of the mode to
/// the next. The sequences that it answers are placed into larger ones by the caller, and must go on after the context is gone. What a mode
/// doesn't override happens without anybody on stage.
/// </summary>
public abstract class CharacterDisplayContextBase : Component
{
    /// <summary>Distance of a speaker from the middle of the stage, in units.</summary>
    protected float charStandingPos;

    /// <summary>No speaker is on the way for a line: a tap may end the typing.</summary>
    public bool IsMoveOver { get; protected set; } = true;

    /// <summary>Whoever is to be seen belongs to the picture, and stays when the stage makes room.</summary>
    public virtual bool KeepsPeople => false;

    protected static CharacterDisplayManager CharDisplayManager => StoryDisplayManager.Instance.CharManager;

    /// <param name="line">The block that opens the mode; an empty dialogue line for plain reading.</param>
    public virtual Tween OnEnter(LineComponent line) => new Sequence();

    public virtual Tween OnExit() => new Sequence();

    /// <summary>The same at once, when a reopened chapter is rebuilt.</summary>
    public virtual void OnInstantEnter(LineComponent line) { }

    public virtual void OnInstantExit() { }

    public virtual Tween DOMoveOutCurChar() => new Sequence();

    public virtual Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom) => new Sequence();

    public virtual Tween DOChoiceDialogueCharacterMove(LineGroupChoice lgc, ModelZoom modelZoom) =>
        lgc.PromptLine is { } prompt ? DODialogueCharacterMove(prompt, modelZoom) : new Sequence();

    /// <summary>The dialogue box begins to show the line's text.</summary>
    public virtual void StartChangeEmotion(LineDialogue ld) { }

    /// <summary>The speaker as the line left it, when a chapter is reopened. For modes that keep people in sight.</summary>
    public virtual void InstantDisplayDialogue(LineDialogue ld) { }

    /// <summary>All characters have been hidden.</summary>
    public virtual void ResetLocalCharacterRecords() { }

    /// <summary>Somebody has another body from now on.</summary>
    public virtual void OnBodyChanged() { }

    /// <summary>For modes that treat some changes of speakers apart. None does yet.</summary>
    public virtual DialogueSwitchType GetDialogueSwitchType(LineDialogue ld) => DialogueSwitchType.None;
}
