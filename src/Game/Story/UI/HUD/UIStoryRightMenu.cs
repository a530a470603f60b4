public enum RightButtonType { Questionnaire, ReadingReward, PiggyBank }

/// <summary>The column of activities at the right edge of the story screen.</summary>
public abstract class UIStoryRightMenu : StoryAnimBase
{
    protected readonly Dictionary<RightButtonType, Button> ButtonDic = [];

    public IReadOnlyDictionary<RightButtonType, Button> Buttons => ButtonDic;

    public virtual void InitView() { }

    /// <summary>Null for an activity that didn't run when the story began.</summary>
    public SceneObject? GetButton(RightButtonType type) => ButtonDic.GetValueOrDefault(type)?.Object;
}
