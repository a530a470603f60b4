using System.Text;

/// <summary>All attributes of the story and of the chapter, while it is read.</summary>
public sealed class AttributePanel : Component
{
    /// <summary>What the open chapter has added.</summary>
    [Field] private Label LogicText = null!;

    /// <summary>The story's totals.</summary>
    [Field] private Label AllText = null!;

    [Field] private SceneObject Root = null!;

    public static void PrintText(Label text, IReadOnlyDictionary<string, AttributeData> attributes)
    {
        if (attributes.Count == 0)
        {
            text.Text = "Empty Attribute";
            return;
        }
        var lines = new StringBuilder();
        foreach (var (name, value) in attributes)
            lines.Append($"{RichText.Escape(name)} : {RichText.Escape(AttributeTexts.Of(value))}\n");
        text.Text = lines.ToString();
    }

    protected override void OnUpdate()
    {
        var progress = StoryDirector.Instance.SDM;
        PrintText(AllText, progress.GetStoryAttributes());
        PrintText(LogicText, progress.GetChapterAttributes());
        Layout.RebuildNow(Root);
    }
}
