using Quorvel;

/// <summary>On a thing that moves: it comes in when the question about it stands, not while its view is still being made.</summary>
public sealed class UIItemDisplayPrefabModern : Component
{
    [Field] private Animator ItemAnim = null!;

    protected override void OnEnable()
    {
        this.Listen<OpenItemDisplayViewEvent>(OnOpened);
        this.Listen<CloseItemDisplayViewEvent>(OnClosed);
    }

    private void OnOpened(OpenItemDisplayViewEvent _) => ItemAnim.Play("in");

    private void OnClosed(CloseItemDisplayViewEvent _) => ItemAnim.Play("out");
}
