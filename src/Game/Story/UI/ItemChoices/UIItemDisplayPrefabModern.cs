using Quorvel;

/// <summary>On a thing that moves: it comes in when the question about it stands, not while its view is still being made.</summary>
public sealed class UIItemDisplayPrefabModern : Component
{
    [Field] private Animator ItemAnim = null!;

    protected override void OnEnable()
    {
        TamberEventManager.AddListener<OpenItemDisplayViewEvent>(OnOpened);
        TamberEventManager.AddListener<CloseItemDisplayViewEvent>(OnClosed);
    }

    protected override void OnDisable()
    {
        TamberEventManager.RemoveListener<OpenItemDisplayViewEvent>(OnOpened);
        TamberEventManager.RemoveListener<CloseItemDisplayViewEvent>(OnClosed);
    }

    private void OnOpened(OpenItemDisplayViewEvent _) => ItemAnim.Play("in");

    private void OnClosed(CloseItemDisplayViewEvent _) => ItemAnim.Play("out");
}
