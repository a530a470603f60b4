/// <summary>Plain reading: speakers come in from their side, stand there, and are replaced or leave as the dialogue goes on.</summary>
public class CharacterDisplayContextDefault : CharacterDisplayContextBase
{
    public override Tween OnEnter(LineComponent line) => new Sequence();

    public override Tween OnExit() => DOMoveOutCurChar();

    public override void OnInstantEnter(LineComponent line) { }

    public override void OnInstantExit() => CharDisplayManager.InstantHideAllCharacters();

    public override Tween DOMoveOutCurChar() => new Sequence();

    public override Tween DODialogueCharacterMove(LineDialogue ld, ModelZoom modelZoom) => new Sequence();

    public override Tween DOChoiceDialogueCharacterMove(LineGroupChoice lgc, ModelZoom modelZoom) => new Sequence();
}
