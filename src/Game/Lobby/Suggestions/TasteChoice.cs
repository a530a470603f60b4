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
        chooseTypeList.Clear();
        var tags = GameConfigManager.Instance.GetNewbieRecommendTags();
        for (var i = 0; i < tags.Count; i++)
        {
            var (cell, index) = (CellList.At(UIChooseTypeCellList, i), i);
            cell.Init(tags[i]);
            cell.Btn.Clicked.RemoveAllListeners();
            cell.Btn.Clicked.AddListener(() => OnCellBtn(index));
        }
        CellList.HideFrom(UIChooseTypeCellList, tags.Count);
        SetContinueInteractable(false);
        RefreshCount();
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

    /// <summary>There is something to continue with, or not yet.</summary>
    protected abstract void SetContinueInteractable(bool value);

    private void RefreshCount()
    {
        CountText.SetParam("COUNT", chooseTypeList.Count.ToString());
        CountText.SetParam("MAX", Max.ToString(), refresh: true);
    }
}
