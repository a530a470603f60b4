/// <summary>Shows the same text as another label.</summary>
public sealed class RichTextStalker : Component
{
    [Field] private Label? stalkingTarget;

    private Label? own;

    protected override void OnEnable() => own = Get<Label>();

    protected override void OnLateUpdate()
    {
        if (stalkingTarget.Alive() && own is not null && own.Text != stalkingTarget.Text)
            own.Text = stalkingTarget.Text;
    }
}
