namespace Quorvel.UI;

/// <summary>A strip with a warning inside another view.</summary>
public sealed class UIWarningPlane : Component
{
    private const string IsOpen = "IsOpen";

    [Field] private Animator Anim = null!;
    [Field] private SceneObject Des = null!;
    [Field] private SceneObject Root = null!;

    private Tween? tween;

    /// <summary>Takes its size and hides.</summary>
    public void Init()
    {
        Object.SetActive(true);
        Tweens.Call(0.1f, () =>
        {
            Layout.RebuildNow(Des);
            Layout.RebuildNow(Root);
            Close();
        }).OwnedBy(this);
    }

    public void Open() => Switch(true);

    /// <param name="duration">Seconds until it closes by itself. An earlier closing time still holds.</param>
    public void OpenWithDuration(float duration)
    {
        Open();
        tween = Tweens.Call(duration, () =>
        {
            Close();
            tween = null;
        }).OwnedBy(this);
    }

    public void Close()
    {
        Switch(false);
        tween?.Kill();
        tween = null;
    }

    public void OnCloseButton() => Close();

    protected override void OnCreate() => Switch(false);

    protected override void OnDestroy() => tween?.Kill();

    /// <summary>What can't be seen can't be tapped.</summary>
    private void Switch(bool isOpen)
    {
        Anim.SetBool(IsOpen, isOpen);
        Object.GetOrAdd<CanvasGroup>().BlocksPointer = isOpen;
    }
}
