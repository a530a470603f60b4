using Quorvel;

/// <summary>Leads from the story screen to an activity. Its look and what it opens come with the activity.</summary>
public abstract class StoryActivityBtn : Component
{
    [Field] public Button Btn = null!;

    /// <summary>The activity runs: begins to show it.</summary>
    public virtual void Init() { }
}

/// <summary>A season of reading rewards begins or ends.</summary>
public sealed class ReadingRewardOpenOrCloseEvent : TamberGameEvent;

public sealed class PiggyBankOpenOrCloseEvent : TamberGameEvent;

public sealed class PurchasePiggyBankSuccessEvent : TamberGameEvent;

// While a choice is on screen, the reader may need what these lead to.

public sealed class ShowReadingRewardBtnEvent : TamberGameEvent;

public sealed class HideReadingRewardBtnEvent : TamberGameEvent;

public sealed class ShowPiggyBankBtnEvent : TamberGameEvent;

public sealed class HidePiggyBankBtnEvent : TamberGameEvent;

/// <summary>The bank holds something else than its button shows.</summary>
public sealed class PiggyBankBtnRefreshEvent : TamberGameEvent;

/// <summary>Rewards of the season were taken.</summary>
public sealed class ReadingRewardBtnRefreshEvent : TamberGameEvent;
