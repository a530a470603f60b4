using System.Numerics;
using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>Makes a popup as large as the shape of the screen allows: a little smaller, unless the screen is tall.</summary>
public sealed class UIPopupScaleAdapter : Component
{
    private const float Usual = 0.88f;

    protected override void OnStart() =>
        Object.LocalScale = new Vector2(Math.Min(Math.Max(ScreenUtil.HWRatio / ScreenUtil.StdHWRatio, 1) * Usual, 1));
}
