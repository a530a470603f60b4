using System.Text;

/// <summary>All attributes of the story and of the chapter, while it is read.</summary>
public sealed class AttributePanel : Component
{
    /// <summary>What the open chapter has added.</summary>
    [Field] private Label LogicText = null!;

    /// <summary>The story's totals.</summary>
    [Field] private Label AllText = null!;

    [Field] private SceneObject Root = null!;

    /// <returns>Whether the label shows something else now.</returns>
    public static bool PrintText(Label text, IReadOnlyDictionary<string, AttributeData> attributes)
    {
        var before = text.Text;
        var lines = new StringBuilder();
        foreach (var (name, value) in attributes)
            lines.Append($"{RichText.Escape(name)} : {RichText.Escape(AttributeTexts.Of(value))}\n");
        text.Text = attributes.Count == 0 ? "Empty Attribute" : lines.ToString();
        return text.Text != before;
    }

    protected override void OnUpdate()
    {
        var progress = StoryDirector.Instance.SDM;
        if (PrintText(AllText, progress.GetStoryAttributes()) | PrintText(LogicText, progress.GetChapterAttributes()))
            Layout.RebuildNow(Root);
    }
}
