/// <summary>A notice that stays while the story goes on.</summary>
public abstract class UIPopup : StoryAnimBase
{
    /// <summary>Harmless when it is closed already.</summary>
    public virtual void TryClose() { }
}

public abstract class UICommonPopup : UIPopup
{
    /// <summary>Comes before it opens.</summary>
    public virtual void Init(LinePopup popup) { }
}

public abstract class UIAchievementPopup : UIPopup
{
    /// <summary>Comes after it has opened.</summary>
    public virtual void Init(LinePopup popup) { }
}
