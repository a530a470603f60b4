/// <summary>The colour through which one background fades into the next. Lies over the scene and under the widgets.</summary>
public sealed class UISceneMask : Component
{
    private Image colorControl = null!;
    private Color color;

    /// <summary>What a fade changes is only how much of it there is.</summary>
    public void SetColor(Color newColor) => colorControl.Color = color = newColor;

    public void ActivateMask() => Object.SetActive(true);

    public void DeactivateMask() => Object.SetActive(false);

    public void ResetMask()
    {
        SetColor(Color.Clear);
        DeactivateMask();
    }

    public Tween DOFadeAnim(float from, float to, float duration)
    {
        var alpha = from;
        return Tween.Float(() => alpha, value => colorControl.Color = color.WithAlpha(alpha = value), to, duration).For(Object);
    }

    protected override void OnCreate()
    {
        colorControl = GetInChildren<Image>(includeInactive: true)!;
        ResetMask();
    }
}
