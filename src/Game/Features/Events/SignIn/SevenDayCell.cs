namespace Quorvel.UI;

/// <summary>A day of seven as the player finds it.</summary>
public enum SevenDayState
{
    /// <summary>Still to come.</summary>
    Normal,

    /// <summary>Its gift can be taken.</summary>
    Active,

    Claimed,
}

/// <summary>One of seven days with its gift.</summary>
public abstract class SevenDayCell : Component
{
    private const string StateName = "State", GetState = "Get";

    [Field] public UITextLocalization Count = null!;
    [Field] public float GetAnimTime = 0.79f;
    [Field] private Animator? animator;

    /// <summary>What the animator knows the three states by.</summary>
    protected virtual int[] AnimatorStates => [1, 2, 3];

    /// <param name="name">Of the day.</param>
    public void Init(IReadOnlyList<ItemGroup> items, SevenDayState state, string name)
    {
        ShowGift(items, state, name);
        if (animator.Alive())
            animator.SetInt(StateName, AnimatorStates[(int)state]);
    }

    public void PlayGetAnim()
    {
        if (animator.Alive() && Object.ActiveInHierarchy)
            animator.Play(GetState);
    }

    protected static string Times(IReadOnlyList<ItemGroup> items, int index) => index < items.Count ? CountText.Times(items[index].ItemCount) : "";

    protected virtual void ShowGift(IReadOnlyList<ItemGroup> items, SevenDayState state, string name) => Count.text = Times(items, 0);

    protected static void ShowPicture(Image? icon, IReadOnlyList<ItemGroup> items, int index)
    {
        if (icon.Alive() && index < items.Count && DataEntityManager.Instance.GetItemSprite((Item)items[index].ItemId) is { } sprite)
            icon.Sprite = sprite;
    }
}

/// <summary>The last day, with two things.</summary>
public abstract class SevenDayLastCell : SevenDayCell
{
    [Field] public UITextLocalization Count2 = null!;
    [Field] private Image? Icon, Icon2;

    /// <summary>Shows on the day itself, where the animator has no state of its own for it.</summary>
    [Field] private SceneObject? Lit;

    protected override void ShowGift(IReadOnlyList<ItemGroup> items, SevenDayState state, string name)
    {
        Lit?.SetActive(state == SevenDayState.Active);
        (Count.text, Count2.text) = items.Count >= 2 ? (Times(items, 0), Times(items, 1)) : ("", "");
        ShowPicture(Icon, items, 0);
        ShowPicture(Icon2, items, 1);
    }
}

public sealed class UINewHandDayRewardCell : SevenDayCell
{
    [Field] private UITextLocalization Title1 = null!;
    [Field] private UITextLocalization? Title2;
    [Field] private Image? Icon;

    protected override void ShowGift(IReadOnlyList<ItemGroup> items, SevenDayState state, string name)
    {
        base.ShowGift(items, state, name);
        Title1.text = name;
        if (Title2.Alive())
            Title2.text = name;
        ShowPicture(Icon, items, 0);
    }
}

public sealed class UINewHandDayReward7Cell : SevenDayLastCell
{
    protected override int[] AnimatorStates => [1, 1, 2];
}

public sealed class UISignInSevenDaysCell : SevenDayCell
{
    private static readonly Color ToCome = Color.Parse("#BA3202"), Reached = Color.Parse("#005500");

    [Field] private SceneObject? OneReward, TwoRewards;
    [Field] private UITextLocalization? CountExtra1, CountExtra2;
    [Field] private Image? Icon, IconExtra1, IconExtra2;

    protected override void ShowGift(IReadOnlyList<ItemGroup> items, SevenDayState state, string name)
    {
        var hasTwo = items.Count >= 2;
        OneReward?.SetActive(!hasTwo);
        TwoRewards?.SetActive(hasTwo);
        Count.text = Times(items, 0);
        ShowPicture(Icon, items, 0);
        if (!hasTwo || !CountExtra1.Alive() || !CountExtra2.Alive())
            return;
        (CountExtra1.text, CountExtra2.text) = (Times(items, 0), Times(items, 1));
        foreach (var label in (Label?[])[CountExtra1.TargetText, CountExtra2.TargetText])
            if (label is not null)
                label.Color = state == SevenDayState.Normal ? ToCome : Reached;
        ShowPicture(IconExtra1, items, 0);
        ShowPicture(IconExtra2, items, 1);
    }
}

public sealed class UISignInSevenDays7Cell : SevenDayLastCell
{
    protected override int[] AnimatorStates => [1, 1, 2];
}

/// <summary>While the jigsaw runs its coins are among the gifts.</summary>
public sealed class UIJigsawSignInSevenDays7Cell : SevenDayLastCell
{
    private static readonly Color Waiting = Color.Parse("#BA3202"), Open = Color.Parse("#005500");

    [Field] private bool isJigsawEvent;

    protected override int[] AnimatorStates => [3, 1, 2];

    protected override void ShowGift(IReadOnlyList<ItemGroup> items, SevenDayState state, string name)
    {
        base.ShowGift(items, state, name);
        if (!isJigsawEvent || items.Count < 2)
            return;
        foreach (var label in (Label?[])[Count.TargetText, Count2.TargetText])
            if (label is not null)
                label.Color = state == SevenDayState.Active ? Open : Waiting;
    }
}

public sealed class UIReturnRewardCell : SevenDayCell
{
    [Field] private Image? Icon;

    protected override void ShowGift(IReadOnlyList<ItemGroup> items, SevenDayState state, string name)
    {
        base.ShowGift(items, state, name);
        ShowPicture(Icon, items, 0);
    }
}

public sealed class UIReturnReward7Cell : SevenDayLastCell;
