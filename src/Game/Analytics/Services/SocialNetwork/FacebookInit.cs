using System.Collections;

namespace Quorvel.Analytics;

/// <summary>Starts the social network's client, once, and lets others wait for it.</summary>
public sealed class FacebookInit : Component
{
    /// <summary>After so long, whoever waits goes on without the network.</summary>
    private const float LongestWaitSeconds = 5;

    private bool isInitializing, isInitialized;

    static FacebookInit() => SimpleSingletons.Add(static () => inst = null);

    /// <summary>Null until the services' template is loaded.</summary>
    public static FacebookInit? inst { get; private set; }

    private bool IsReady => isInitialized |= DeviceSocialNetwork.IsInitialized;

    public void InitSDK()
    {
        if (IsReady || isInitializing)
            return;
        isInitializing = true;
        FacebookWrapper.InitSDK(() =>
        {
            DeviceSocialNetwork.ActivateApp();
            if (inst.Alive())
                (inst.isInitializing, inst.isInitialized) = (false, true);
        });
    }

    /// <param name="onInitialized">Called once, as soon as the client is ready or has taken too long. In the second case nobody is signed in.</param>
    public static void EnsureFacebookInitialized(Action? onInitialized)
    {
        if (!inst.Alive() || inst.IsReady)
            onInitialized?.Invoke();
        else
            inst.StartRoutine(inst.WaitUntilReady(onInitialized));
    }

    /// <summary>This platform has no such switch.</summary>
    public void ApplyAdvertiserTrackingEnabled() { }

    protected override void OnCreate()
    {
        if (inst.Alive())
        {
            Object.Destroy();
            return;
        }
        inst = this;
        Object.KeepAcrossScenes();
    }

    private IEnumerator WaitUntilReady(Action? onInitialized)
    {
        InitSDK();
        var end = Time.RealNow + LongestWaitSeconds;
        while (!IsReady && Time.RealNow < end)
            yield return Wait.NextFrame;
        if (!IsReady)
            LogUtil.Warning("[FacebookInit] The social network doesn't answer: the game goes on without it.");
        onInitialized?.Invoke();
    }
}
