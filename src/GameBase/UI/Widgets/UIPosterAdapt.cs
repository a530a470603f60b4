using System.Numerics;

namespace Quorvel.UI;

/// <summary>Scales a full-screen poster to the height of the overlay layer.</summary>
public sealed class UIPosterAdapt : Component
{
    protected override void OnEnable() => Screen.Resized += Fit;

    protected override void OnStart() => Fit();

    protected override void OnDisable() => Screen.Resized -= Fit;

    private void Fit()
    {
        if (UIChiefDirector.Instance is not { } director)
            return;
        var overlay = director.overlay;
        Object.LocalScale = new Vector2((overlay.CanvasTrans.Box.Height + 2) / Object.Box.Height);
        Object.Box.AnchoredPosition = Object.Box.AnchoredPosition with { Y = -overlay.SafeRoot.Box.AnchoredPosition.Y };
    }
}
