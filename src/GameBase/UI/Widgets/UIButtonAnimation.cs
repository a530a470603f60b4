using System.Numerics;
using Quorvel;

/// <summary>Stands beside a button: each press is heard, and the button shrinks under the finger and springs back.</summary>
public sealed class UIButtonAnimation : Component, IPointerDown, IPointerUp
{
    private const float ScaleDurationPress = 0.15f;
    private const float ScaleDurationUnPress = 0.25f;

    /// <summary>Chooses the size under the finger.</summary>
    public enum ButtonType
    {
        Normal,
        Cube,
        Circle,
    }

    [Field] private float PressToScale = 0.85f;
    [Field] private bool ifPlayAnimation = true;
    [Field] private ButtonType _ButtonType;

    private Button? button;
    private Vector2 scaleOriginal;
    private Tween? scaling;

    protected override void OnStart()
    {
        button = Get<Button>();
        scaleOriginal = Object.LocalScale;
        if (GlobalSettings.Instance is { } settings)
            PressToScale = _ButtonType switch
            {
                ButtonType.Cube => settings.cubeButtonPressScale,
                ButtonType.Circle => settings.circleButtonPressScale,
                _ => settings.normalButtonPressScale,
            };
    }

    /// <summary>Also heard on a button that does not react.</summary>
    public void OnPointerDown(PointerEvent pointer)
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        ScaleTo(scaleOriginal * PressToScale, ScaleDurationPress, GlobalSettings.Instance?.GenaralButtonDown);
    }

    public void OnPointerUp(PointerEvent pointer) => ScaleTo(scaleOriginal, ScaleDurationUnPress, GlobalSettings.Instance?.GenaralButtonUp);

    private void ScaleTo(Vector2 scale, float seconds, Curve? curve)
    {
        if (!ifPlayAnimation || !button.Alive() || !button.Interactable)
            return;
        scaling?.Kill();
        scaling = Tween.Vector(() => Object.LocalScale, value => Object.LocalScale = value, scale, seconds).Ease(curve).OwnedBy(Object);
    }
}
