namespace Quorvel.UI;

/// <summary>Two tabs that share the page's width, and the line below the chosen one.</summary>
public sealed class CommentTabs : Component
{
    [Field] private Button ButtonHot = null!, ButtonNew = null!;
    [Field] private SceneObject CommentLine = null!;
    [Field] private List<SceneObject> On = [], Off = [];

    public void Register(Action<int> toggleSort)
    {
        ButtonHot.Clicked.AddListener(() => toggleSort(0));
        ButtonNew.Clicked.AddListener(() => toggleSort(1));
    }

    public void Show(int chosen, float seconds)
    {
        var x = (chosen == 0 ? -1 : 1) * Object.Box.Width / 4;
        if (seconds > 0)
            CommentLine.Box.AnchorXTo(x, seconds).OwnedBy(this);
        else
            CommentLine.Box.AnchoredPosition = CommentLine.Box.AnchoredPosition with { X = x };
        for (var i = 0; i < On.Count; i++)
        {
            On[i].SetActive(i == chosen);
            Off[i].SetActive(i != chosen);
        }
    }

    protected override void OnStart() => ButtonHot.Object.Box.Width = ButtonNew.Object.Box.Width = Object.Box.Width / 2;
}
