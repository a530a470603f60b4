/*
 * Shows one of six testers' views at a time. OnCreate gives each button its position in the array,
 * and a click hands that position to ShowTab. Button and view are matched by position alone, so
 * the two arrays must keep the same order.
 */
using Quorvel.UI;

/// <summary>The testers' tools, a tab each.</summary>
public sealed class CheatPop : UIOrvaneAnimView
{
    [Field] private Button ItemCheatBtn = null!;
    [Field] private ItemCheat ItemCheat = null!;
    [Field] private Button RewardCheatBtn = null!;
    [Field] private RewardCheat RewardCheat = null!;
    [Field] private Button GameCheatBtn = null!;
    [Field] private GameCheat GameCheat = null!;
    [Field] private Button StoryCheatBtn = null!;
    [Field] private StoryCheat StoryCheat = null!;
    [Field] private ScriptTest ScriptTest = null!;
    [Field] private FakeFBDataTest FakeFBDataTest = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button[] buttons = [ItemCheatBtn, RewardCheatBtn, GameCheatBtn, StoryCheatBtn];
        for (var i = 0; i < buttons.Length; i++)
        {
            // Each lambda needs its own copy: a for loop shares one i, so every click would
            // otherwise pass 4.
            var tab = i;
            buttons[i].Clicked.AddListener(() => ShowTab(tab));
        }
        ShowTab(0);
    }

    public void HideSubView() { }

    public void ToggleScriptTest() { }

    public void ToggleFakeFBDataTest() { }

    /// <param name="tab">In the order of the buttons; the two small tests come last.</param>
    public void ShowTab(int tab)
    {
        Component[] tabs = [ItemCheat, RewardCheat, GameCheat, StoryCheat, ScriptTest, FakeFBDataTest];
        // A number outside 0 to 5 matches nothing and hides all six views.
        for (var i = 0; i < tabs.Length; i++)
            tabs[i].Object.SetActive(i == tab);
    }
}
