using Quorvel.UI;

/// <summary>Jumps on one tab, attributes, genders and chapters on the other.</summary>
public sealed class StoryCheatPop : UIOrvaneAnimView
{
    [Field] private SceneObject LineTabCheck = null!;
    [Field] private SceneObject OtherTabCheck = null!;
    [Field] private StoryCheatPopLine LineCheat = null!;
    [Field] private StoryCheatPopOther OtherCheat = null!;

    /// <param name="tab">0 for the lines.</param>
    public void ShowTab(int tab)
    {
        LineTabCheck.SetActive(tab == 0);
        OtherTabCheck.SetActive(tab != 0);
        LineCheat.Object.SetActive(tab == 0);
        OtherCheat.Object.SetActive(tab != 0);
        if (tab == 0)
            LineCheat.Refresh();
        else
            OtherCheat.Refresh();
    }

    protected override void OnStart()
    {
        base.OnStart();
        ShowTab(0);
    }
}
