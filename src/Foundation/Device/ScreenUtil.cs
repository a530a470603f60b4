using System.Numerics;

namespace Quorvel.CoreUtil;

/// <summary>Size and shape of the window in pixels. Wide shapes (height ÷ width up to 1.6) count as tablets.</summary>
public static class ScreenUtil
{
    public static readonly Vector2 ResolutionSize = new(1080, 1920);

    /// <summary>The tallest shape that the interface is drawn for, and the widest.</summary>
    public static readonly Vector2 upperRefSize = new(1080, 2376), lowerRefSize = new(1440, 1920);

    public static readonly float StdHWRatio = ResolutionSize.Y / ResolutionSize.X;
    public static readonly float UpperRefHWRatio = upperRefSize.Y / upperRefSize.X;

    private static Vector4[]? cutouts;

    static ScreenUtil() => SimpleSingletons.Add(ResetCutouts);

    public static Vector2 Size => new(Screen.Width, Screen.Height);

    public static float HWRatio => (float)Screen.Height / Screen.Width;

    /// <summary>Half the height in units that the interface's camera shows; tall screens see a little more.</summary>
    public static float CameraSize =>
        HWRatio < StdHWRatio ? 11 : 11 + (HWRatio - StdHWRatio) * 0.8800001f / (UpperRefHWRatio - StdHWRatio);

    /// <summary>Origin bottom left: x, y, width, height. A window has no cut-outs.</summary>
    public static Vector4 SafeArea => new(0, 0, Screen.Width, Screen.Height);

    /// <summary>The strips below and above the safe area, as they were when first asked for after <see cref="ResetCutouts"/>.</summary>
    public static Vector4[] Cutouts
    {
        get
        {
            if (cutouts is not null)
                return cutouts;
            var safe = SafeArea;
            var top = safe.Y + safe.W;
            return cutouts = [new Vector4(0, 0, Screen.Width, safe.Y), new Vector4(0, top, Screen.Width, Screen.Height - top)];
        }
    }

    public static void ResetCutouts() => cutouts = null;

    public static ScreenOrientation Orientation => Screen.Orientation;

    /// <summary>The game is made for upright screens, whatever the window's shape.</summary>
    public static bool IsPortrait() => true;

    public static bool isPhone() => HWRatio > 1.6f;

    public static bool isPad() => !isPhone();

    public static void Log() { }
}
