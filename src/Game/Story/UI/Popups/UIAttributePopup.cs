/// <summary>Tells that one of the reader's attributes grew or shrank, and goes when that has been seen.</summary>
public sealed class UIAttributePopup : StoryAnimBase
{
    /// <summary>The gap leaves room for the name of who asks.</summary>
    private const float RowHeight = 108, AboveQuestion = 72;

    [Field] private Label tmpText = null!;
    [Field] private Image iconImg = null!;

    /// <summary>Row 0 is the lowest.</summary>
    public (bool IsLeft, int Row) Place
    {
        get;
        set
        {
            field = value;
            MoveUp(value.Row * RowHeight);
        }
    }

    private UIRect Panel => iconImg.Object.Parent!.Box;

    /// <summary>Other words stand lower than a question that follows at once: what led to it is told above it then.</summary>
    public static void LeaveReadable(SceneObject question)
    {
        var notices = UIStoryScene.UIInteractable!.GetAllInChildren<UIAttributePopup>();
        if (!notices.Exists(notice => question.Box.AreaIn(notice.Panel).Overlaps(notice.Panel.Area)))
            return;
        foreach (var notice in notices)
        {
            var (row, own) = (notice.Place.Row * RowHeight, notice.Object.Box);
            notice.MoveUp(row + Math.Max(0, question.Box.AreaIn(own).Top + row + AboveQuestion - notice.Panel.AreaIn(own).Y));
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

    private void MoveUp(float distance) => Object.Box.Stretch(top: -distance, bottom: distance);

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
