/// <summary>Tells that one of the reader's attributes grew or shrank, and goes when that has been seen.</summary>
public sealed class UIAttributePopup : StoryAnimBase
{
    private const float RowHeight = 108;

    [Field] private Label tmpText = null!;
    [Field] private Image iconImg = null!;

    /// <summary>Row 0 is the lowest.</summary>
    public (bool IsLeft, int Row) Place
    {
        get;
        set
        {
            field = value;
            Object.Box.Stretch(top: -value.Row * RowHeight, bottom: value.Row * RowHeight);
        }
    }

    public override void Open() => ShowAnew();

    /// <summary>Called by the animation at its end.</summary>
    public override void PostOpen() => PostClose();

    public void Init(LineAttribute line)
    {
        var change = (line.IsSubAttribute ? "-" : "+") + (line.ShouldShowValue ? line.AttributeValue : "");
        tmpText.Text = $"{change} {NameOf(line)}";
        var theme = StoryDirector.Instance.StoryConfig?.AttributePreviewTheme ?? AttributePreviewTheme.Common;
        iconImg.Sprite = ResourcesAsset.Load<Sprite>(ResourcesRoute.AttributeIcon(line.IconFile, theme.ToString()));
        iconImg.Object.SetActive(iconImg.Sprite is not null);
    }

    private static string NameOf(LineAttribute line)
    {
        if (line.ShowName)
            return ANTLRUtility.ReplaceDisplayName(line.DisplayName) ?? "";
        var director = StoryDirector.Instance;
        var character = director.StoryConfig?.GetChapterConfig(director.ChapterIndex)?._ChapterData.Find(data => data._name == line.AttributeName);
        return character is null ? line.AttributeName
            : character._tempName != "" ? character._tempName
            : RichText.Escape(director.SDM.GetCustomName(line.AttributeName));
    }
}
