namespace Quorvel.StoryUI;

/// <summary>A tutorial points at the inventory's button: it stays in view.</summary>
public sealed class LockShowInventoryMenuEvent : TamberGameEvent;

/// <summary>A tutorial has let go of its target: the inventory's button need not stay in view any more.</summary>
public sealed class UnlockShowInventoryMenuEvent : TamberGameEvent;

/// <summary>As <see cref="LockShowInventoryMenuEvent"/>, for the idea board's button.</summary>
public sealed class LockShowIdeaBoardMenuEvent : TamberGameEvent;

/// <summary>As <see cref="UnlockShowInventoryMenuEvent"/>, for the idea board's button.</summary>
public sealed class UnlockShowIdeaBoardMenuEvent : TamberGameEvent;

/// <summary>The idea board is open: its button stays out of view.</summary>
public sealed class LockHideIdeaBoardMenuEvent : TamberGameEvent;

public sealed class UnlockHideIdeaBoardMenuEvent : TamberGameEvent;

/// <summary>The reader has tapped what the inventory's tutorial points at.</summary>
public sealed class OnInventoryTutorialOverEnent : TamberGameEvent;

/// <summary>The reader has found the idea board's button.</summary>
public sealed class IdeaBoardTutorialOverEvent : TamberGameEvent;
