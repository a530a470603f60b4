using System.Collections;

namespace Quorvel.Aurivox;

/// <summary>Stands in the first scene and loads the sounds that are always there.</summary>
public sealed class AurivoxInit : Component
{
    private static bool isInited;

    protected override void OnCreate()
    {
        if (isInited)
            Object.Destroy();
        else
            SimpleSingletons.Add(static () => isInited = false);
        isInited = true;
    }

    protected override void OnStart() => StartRoutine(Load());

    private static IEnumerator Load()
    {
        yield return Wait.NextFrame;
        AurivoxAudioManager.Instance.LoadBaseAssets();
    }
}
