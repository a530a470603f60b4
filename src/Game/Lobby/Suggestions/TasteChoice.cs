using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>Asks a new player for one taste, then shows stories for it.</summary>
public abstract class TasteChoice : UIOrvaneAnimView
{
    private const int Max = 1;

    [Field] protected List<UIChooseTypeCell> UIChooseTypeCellList = [];
    [Field] protected UITextLocalization CountText = null!;

    private readonly List<string> chooseTypeList = [];
    private bool closing;

    /// <summary>A story that the player came for; it leads the list.</summary>
    public string DeeplinkStory { get; set; } = "";

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true, pauses: false);

    public override void Show()
    {
        base.Show();
        closing = false;
        Clear();
        var tags = GameConfigManager.Instance.GetNewbieRecommendTags();
        for (var i = 0; i < tags.Count; i++)
        {
            var (cell, index) = (CellList.At(UIChooseTypeCellList, i), i);
            cell.Init(tags[i]);
            cell.Btn.Clicked.RemoveAllListeners();
            cell.Btn.Clicked.AddListener(() => OnCellBtn(index));
        }
        RefreshCount();
    }

    /// <summary>Nothing is chosen, and nothing to choose from is in sight.</summary>
    public void Clear()
    {
        chooseTypeList.Clear();
        CellList.HideFrom(UIChooseTypeCellList, 0);
        SetContinueInteractable(false);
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
        if (index < 0 || index >= UIChooseTypeCellList.Count)
        {
            LogUtil.Error("[RecommendedChoose] Cell {0} is Empty", index);
            return;
        }
        var chosen = UIChooseTypeCellList[index];
        if (closing || chosen.State)
            return;
        foreach (var cell in UIChooseTypeCellList)
            cell.SetState(cell == chosen);
        chooseTypeList.Clear();
        chooseTypeList.Add(chosen.Type);
        SetContinueInteractable(true);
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

    public void SetDeeplinkStory(string code) => DeeplinkStory = code;

    /// <summary>There is something to continue with, or not yet.</summary>
    public abstract void SetContinueInteractable(bool value);

    public void RefreshCount()
    {
        CountText.SetParam("COUNT", chooseTypeList.Count.ToString());
        CountText.SetParam("MAX", Max.ToString(), refresh: true);
    }
}
