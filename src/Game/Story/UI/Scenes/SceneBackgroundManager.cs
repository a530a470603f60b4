/// <summary>The background of the story, and the way from one to the next.</summary>
public class SceneBackgroundManager
{
    /// <summary>How many screens wide the background is.</summary>
    public int PanelSize { get; private set; } = 1;

    public void Init() { }

    /// <summary>Empty before the first.</summary>
    public string CurSceneName() => "";

    /// <param name="exit">Called when the new background stands; the transition may still play.</param>
    public Tween UpdateBG(LineScene ls, Action? exit)
    {
        exit?.Invoke();
        return new Sequence();
    }

    public void InstantRefreshBG(LineScene ls) { }

    public void ChangeSceneAnim(string animName, string sceneName) { }
}
