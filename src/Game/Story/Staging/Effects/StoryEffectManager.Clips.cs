/*
 * Loads clips and animated backgrounds under a name that SexChooseAnim picks, and puts them below
 * their parents in the story scene. Clips are kept in no field: Stop finds them among the children
 * of CGParent. Of the backgrounds, animBackground holds the current one; LoadAnimBackground
 * replaces it, the state methods need it, and RemoveAnimBackground lets go of it. Where nothing
 * can be played, the waiting story is still told to go on, by onDone or a CGEndEvent.
 */
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Effect;
using Quorvel.Scene;

// Clips and animated backgrounds.
public sealed partial class StoryEffectManager
{
    private AnimBackgroundPlayer? animBackground;

    /// <summary>Without the clip the story goes on at once.</summary>
    public void PlayCG(LinePlayCG line)
    {
        var name = StoryDirector.Instance.SexChooseAnim(line.FileName, line.CGType, line.GetCGName(), line.GetCGOtherName());
        if (Load<CGPlayer>(ResourcesRoute.StoryCG(StoryCode, name), StoryScene.CGParent, LayerMaskUtil.LayerCG) is not { } player)
        {
            TamberEventManager.Raise(new CGEndEvent());
            return;
        }
        // The new player already hangs below CGParent, so it must be spared here. As the load
        // comes first, a missing clip leaves the running one alone.
        Stop(but: player);
        player.Init(line);
    }

    public void StopCG() => Stop(but: null);

    /// <summary>Nobody else holds a clip: its pictures go with it, whoever ends it.</summary>
    private static void Stop(CGPlayer? but)
    {
        foreach (var clip in StoryScene.CGParent?.GetAllInChildren<CGPlayer>() ?? [])
            if (clip != but)
                clip.Object.Destroy();
    }

    /// <summary>Without the background the block is read over the usual one.</summary>
    public void AddAnimBackground(LineGroupAnim group, Action? onDone)
    {
        if (LoadAnimBackground(group))
            animBackground!.Open(group, onDone, isInstant: false);
        else
            onDone?.Invoke();
    }

    public void InstantAddAnimBackground(LineGroupAnim group)
    {
        if (LoadAnimBackground(group))
            animBackground!.Open(group, null, isInstant: true);
    }

    public void RemoveAnimBackground(Action? onDone)
    {
        var closing = animBackground;
        // Let go before it closes, so that no state is played on a background that is already
        // leaving.
        animBackground = null;
        if (closing.Alive())
            closing.Close(onDone);
        else
            onDone?.Invoke();
    }

    public void PlayAnimState(string stateName, Action? onDone)
    {
        if (CanPlayState())
            animBackground!.PlayState(stateName, onDone, isInstant: false);
        else
            onDone?.Invoke();
    }

    public void InstantPlayAnimState(string stateName)
    {
        if (CanPlayState())
            animBackground!.PlayState(stateName, null, isInstant: true);
    }

    /// <summary>
    /// Null when there is no such asset; the callers take that as their sign to do without it.
    /// </summary>
    private static T? Load<T>(string path, SceneObject? parent, int layer) where T : Component
    {
        var player = ResourcesAsset.Load<T>(path)?.Instantiate(parent);
        player?.Object.SetLayerRecursively(layer);
        return player;
    }

    private bool LoadAnimBackground(LineGroupAnim group)
    {
        var name = StoryDirector.Instance.SexChooseAnim(group.Filename, group.AnimType, group.Name, group.Name2);
        var path = ResourcesRoute.AnimBackground(StoryCode, name);
        if (Load<AnimBackgroundPlayer>(path, StoryScene.CharacterParentAnimBG, LayerMaskUtil.LayerCharacter) is not { } loaded)
            return false;
        // Only once the new one is loaded does the old one close, so a failed load keeps it.
        // Nobody waits for this closing, hence no callback.
        RemoveAnimBackground(null);
        animBackground = loaded;
        return true;
    }

    /// <summary>
    /// Callers rely on true meaning that animBackground is there and alive.
    /// </summary>
    private bool CanPlayState()
    {
        if (animBackground.Alive())
            return true;
        CustomDebugControl.LogError("There is no anim background for playing the state");
        return false;
    }
}
