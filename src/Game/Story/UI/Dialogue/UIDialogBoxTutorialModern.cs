/// <summary>Explains the game to the reader.</summary>
public sealed class UIDialogBoxTutorialModern : UIDialogBoxModern
{
    [Field] private Label titleText = null!;

    public override void Init(LineDialogue line, bool isRefresh)
    {
        base.Init(line, isRefresh);
        titleText.Text = SpeakerName.Of(line);
    }
}
