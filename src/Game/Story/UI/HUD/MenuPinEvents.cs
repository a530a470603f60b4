namespace Quorvel.StoryUI;

/// <summary>A tutorial has let go of its target: the inventory's button need not stay in view any more.</summary>
public sealed class UnlockShowInventoryMenuEvent : TamberGameEvent;

/// <summary>As <see cref="UnlockShowInventoryMenuEvent"/>, for the idea board's button.</summary>
public sealed class UnlockShowIdeaBoardMenuEvent : TamberGameEvent;
