using System.Numerics;
using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>Keeps a widget at a fixed reference size on tablets and stretches it over the overlay's safe area. Acts once, at start.</summary>
public sealed class AdaptationScale : Component
{
    [Field] private bool IsChangeRectTransform;
    [Field] private bool ScaleBaseWidth;
    [Field] private float FixWidth = 1080;
    [Field] private bool ScaleBaseHight;
    [Field] private float FixHight = 1920;

    protected override void OnStart()
    {
        if (UIChiefDirector.Instance is not { } director)
            return;
        var reference = director.overlay.SafeRoot.Box.Size;
        var box = Object.Box;
        var factor = 1f;
        if (ScreenUtil.isPad())
        {
            factor = ScaleBaseHight ? reference.Y / FixHight : ScaleBaseWidth ? reference.X / FixWidth : 1;
            Object.LocalScale = new Vector2(factor);
        }
        if (!IsChangeRectTransform)
            return;
        if (ScaleBaseWidth)
            box.Size = new Vector2(FixWidth, reference.Y / factor);
        if (ScaleBaseHight)
            box.Size = new Vector2(ScreenUtil.isPad() ? box.Size.X / factor : reference.X, FixHight);
    }
}
