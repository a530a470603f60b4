/// <summary>What stands on the story screen beside the story: menus, progress, the hand that invites to tap.</summary>
public class StoryHUDManager
{
    public void Init() { }

    public void SetProgressBarMaxValue(int maxValue) { }

    public void SetProgress(int progress) { }

    /// <summary>The story screen is left.</summary>
    public void RemoveListener() { }
}
