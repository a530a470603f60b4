using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;

namespace Quorvel;

/// <summary>The key that leads back, Escape on a keyboard. It closes the view on top; where there is none, pressed twice it ends the game.</summary>
public sealed class AndroidApplication : Singleton<AndroidApplication>
{
    private const string Android_Tip = "ANDROID_QUIDTIP";
    private const float Tip_Delay = 3;

    /// <summary>The version of the phones' system that content is made for. It has all that the game asks for.</summary>
    private const int PhoneApiLevel = 34;

    private UIPopCommonTip? _CommonTip;

    /// <summary>When the key last led back from something, in real time.</summary>
    private double wentBackAt = double.NegativeInfinity;

    public static int GetAndroidVersion()
    {
        LogUtil.Information($"Android Version is {PhoneApiLevel}");
        LogUtil.Information($"Android Platform is {Platform.Current.OperatingSystem}");
        return PhoneApiLevel;
    }

    protected override void OnUpdate()
    {
        // Under way to somewhere, or while the server answers, there is no way back. The second half of a double press means what the first closed.
        if (!Input.WasPressed(Key.Escape) || FullScreenLock.IsLocked || Time.RealNow - wentBackAt < Arrival.UnreadSeconds)
            return;
        if (TryGoBack())
        {
            wentBackAt = Time.RealNow;
            return;
        }
        if (_CommonTip.Alive())
        {
            GameLoop.Quit();
            return;
        }
        _CommonTip = WindowManager.Instance?.LoadPanel<UIPopCommonTip>(nameof(UIPopCommonTip));
        _CommonTip?.SetText(Android_Tip, asItIs: false);
        _CommonTip?.SetDelay(Tip_Delay);
        _CommonTip?.Open();
    }

    /// <summary>While the game starts, one can leave instead of agreeing to try again.</summary>
    private static bool TryGoBack() =>
        WindowManager.Instance?.TryGoBack(mayAgree: GameLoading.Instance.Status >= ELoadingStatus.End) == true
        || SubviewManager.Instance?.TryGoBack() == true || Focus.TryGoBack() || OrvaneSceneDirector.Instance.TryTurnBack();
}
