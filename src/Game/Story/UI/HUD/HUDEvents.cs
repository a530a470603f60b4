using Quorvel;

/// <summary>The reader is idle: the menus show their small form.</summary>
public sealed class ActiveHUDMenuEvent : TamberGameEvent;

public sealed class DisactiveHUDMenuEvent : TamberGameEvent;

/// <summary>Something to choose costs diamonds: the balance shows.</summary>
public sealed class ShowDiamondStatusEvent : TamberGameEvent;

/// <param name="isDelay">The reader should see the new balance first.</param>
public sealed class HideDiamondStatusEvent(bool isDelay = false) : TamberGameEvent
{
    public readonly bool _isDelay = isDelay;
}

/// <summary>There are more or fewer pictures on telephones that cost diamonds: the balance shows as long as there is one.</summary>
public sealed class PicturesForSaleEvent : TamberGameEvent;

public sealed class ShowJigsawCoinStatusEvent : TamberGameEvent;

public sealed class HideJigsawCoinStatusEvent : TamberGameEvent
{
    public bool _isDelay;
}

/// <summary>The reader acts: the hand that invites to tap goes and doesn't come back by itself.</summary>
public sealed class PauseHandTapEvent : TamberGameEvent;

/// <summary>The story waits for a tap again.</summary>
public sealed class ResumeHandTapEvent : TamberGameEvent;

/// <summary>The hand has come: nothing else moves, so fewer frames do.</summary>
public sealed class ShowHandTapEvent : TamberGameEvent;

public sealed class HideHandTapEvent : TamberGameEvent;

/// <summary>The top menu has come: what goes with it comes, too.</summary>
public sealed class ShowBottomMenuEvent : TamberGameEvent;

public sealed class HideBottomMenuEvent : TamberGameEvent;
