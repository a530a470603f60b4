using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>One kind of story that a new player can pick.</summary>
public sealed class UIChooseTypeCell : Component
{
    [Field] public Button Btn = null!;
    [Field] private UITextLocalization TypeName = null!;
    [Field] private SceneObject Check = null!;

    public bool State { get; private set; }

    public string Type { get; private set; } = "";

    public void Init(string type)
    {
        Type = type;
        TypeName.text = "Tag_NEWBIERECOMMEND_" + type;
        SetState(false);
    }

    public void SetState(bool isChoose)
    {
        State = isChoose;
        Check.SetActive(isChoose);
    }
}

/// <summary>Asks a new player for one taste, then shows stories for it.</summary>
public sealed class UIPopRecommendedChooseV2 : UIOrvaneAnimView
{
    private const int Max = 1;

    [Field] private List<UIChooseTypeCell> UIChooseTypeCellList = [];
    [Field] private UITextLocalization CountText = null!;
    [Field] private Button ContinueButton = null!;
    [Field] private UIRect PanelBackground = null!;

    private readonly List<string> chooseTypeList = [];
    private bool closing;

    /// <summary>A story that the player came for; it leads the list.</summary>
    public string DeeplinkStory { get; set; } = "";

    /// <summary>False when the catalogue has nothing to choose from: nobody may be left before an empty choice.</summary>
    public static bool TryOpen(string deeplinkStory)
    {
        if (GameConfigManager.Instance.GetNewbieRecommendTags().Count == 0
            || WindowManager.Instance?.LoadPanel<UIPopRecommendedChooseV2>(nameof(UIPopRecommendedChooseV2)) is not { } view)
            return false;
        view.DeeplinkStory = deeplinkStory;
        view.Open();
        return true;
    }

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true, pauses: false);

    public override void Show()
    {
        base.Show();
        closing = false;
        chooseTypeList.Clear();
        var tags = GameConfigManager.Instance.GetNewbieRecommendTags();
        for (var i = 0; i < tags.Count; i++)
        {
            var (cell, index) = (LobbyStories.CellAt(UIChooseTypeCellList, i), i);
            cell.Init(tags[i]);
            cell.Btn.Clicked.RemoveAllListeners();
            cell.Btn.Clicked.AddListener(() => OnCellBtn(index));
        }
        LobbyStories.HideFrom(UIChooseTypeCellList, tags.Count);
        ContinueButton.Interactable = false;
        RefreshCount();
        Layout.RebuildNow(PanelBackground);
    }

    public override void Close()
    {
        if (closing)
            return;
        closing = true;
        base.Close();
    }

    public void OnCellBtn(int index)
    {
        if (closing || UIChooseTypeCellList[index].State)
            return;
        foreach (var cell in UIChooseTypeCellList)
            cell.SetState(cell == UIChooseTypeCellList[index]);
        chooseTypeList.Clear();
        chooseTypeList.Add(UIChooseTypeCellList[index].Type);
        ContinueButton.Interactable = true;
        RefreshCount();
    }

    public void OnCloseBtn()
    {
        if (closing || chooseTypeList.Count == 0 || WindowManager.Instance?.LoadPanel<UIPopRecommendedReading>(nameof(UIPopRecommendedReading)) is not { } stories)
            return;
        stories.Init(chooseTypeList, DeeplinkStory);
        Close();
        stories.Open();
        AnalyticsUtility.NewPlayerTag(chooseTypeList);
        AnalyticsUtility.UpdatedNewPlayerChooseTagProperty(chooseTypeList[0]);
    }

    public void RefreshCount()
    {
        CountText.SetParam("COUNT", chooseTypeList.Count.ToString());
        CountText.SetParam("MAX", Max.ToString(), refresh: true);
    }
}
