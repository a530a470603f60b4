/// <summary>Shows, beside a choice, how the reader stands in the attributes that its options speak of.</summary>
public abstract class UIAttributePreviewBase : StoryAnimBase
{
    protected UIMainChoiceBase? uiMainChoice;

    /// <summary>A choice opens: no attribute yet.</summary>
    public virtual void Init(UIMainChoiceBase choice)
    {
        uiMainChoice = choice;
        Object.SetActive(true);
    }

    /// <summary>Adds an attribute.</summary>
    public abstract void SetAttributeProgress(SpecialAttribute data, Sprite? icon);

    public abstract void ShowAttributeProgress();

    /// <summary>Closes when all have left.</summary>
    public abstract void RemoveAttributeProgress();
}
