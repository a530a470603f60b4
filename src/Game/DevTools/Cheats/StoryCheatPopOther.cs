/// <summary>The chapter's attributes, the characters' genders, and the way to another chapter.</summary>
public sealed class StoryCheatPopOther : Component
{
    [Field] private SceneObject AttributeContent = null!;
    [Field] private SceneObject AttributeRowPrefab = null!;
    [Field] private SceneObject GenderContent = null!;
    [Field] private SceneObject GenderRowPrefab = null!;
    [Field] private TextInput ChapterInputField = null!;

    private AttributeRows? attributes;
    private GenderRows? genders;

    private AttributeRows Attributes => attributes ??= new AttributeRows(AttributeContent, AttributeRowPrefab, Refresh);

    public void Refresh()
    {
        RefreshGender();
        ResetContent();
    }

    public void RefreshGender() => (genders ??= new GenderRows(GenderContent, GenderRowPrefab)).Refresh();

    public void ResetContent() => Attributes.Reset();

    public void OnAddAttrBtn() => Attributes.Add();

    public void OnSubAttrBtn() => Attributes.ToggleSubButtons();

    public void OnClickConfirmBtn()
    {
        Attributes.Store(onWrongType: null);
        RefreshGender();
    }

    public void OnClickChapterBtn()
    {
        if (JumpLineMenuBase.TryReadNumber(ChapterInputField.Text, out var index))
            ChapterJumpMenu.Open(index, restarts: false);
    }
}
