using System.Collections;
using Quorvel.RedpointSystem;

namespace Quorvel.UI;

// A drag that begins on a card moves the page.

public sealed class EventCardBeginDragEvent(PointerEvent startPos) : TamberGameEvent
{
    public readonly PointerEvent StartPos = startPos;
}

public sealed class EventCardDragEvent(PointerEvent pos) : TamberGameEvent
{
    public readonly PointerEvent Pos = pos;
}

public sealed class EventCardEndDragEvent(PointerEvent endPos) : TamberGameEvent
{
    public readonly PointerEvent EndPos = endPos;
}

/// <summary>A card of the page of events.</summary>
public abstract class UIEventCardBase : Component, IPointerBeginDrag, IPointerDrag, IPointerEndDrag
{
    /// <summary>Driven by the page.</summary>
    [Field] public Animator? _Anim;

    [Field] protected SceneObject? _Redpoint;
    [Field] protected UITextLocalization? _RedpointCount;

    /// <summary>The card's badge; none when it has no badge.</summary>
    protected virtual RedpointType? Badge => null;

    public void OnBeginDrag(PointerEvent pointer) => TamberEventManager.Raise(new EventCardBeginDragEvent(pointer));

    public void OnDrag(PointerEvent pointer) => TamberEventManager.Raise(new EventCardDragEvent(pointer));

    public void OnEndDrag(PointerEvent pointer) => TamberEventManager.Raise(new EventCardEndDragEvent(pointer));

    protected override void OnStart()
    {
        if (Badge is { } kind)
            RedpointManager.Instance.RegisterRedpoint(kind, new RedpointCell(_Redpoint, _RedpointCount));
    }

    protected static T? Load<T>(string popup) where T : UIBaseAnimationView => WindowManager.Instance?.LoadPanel<T>(popup);

    protected static void Open(string popup) => WindowManager.Instance?.OpenPanel(popup);
}

/// <summary>The card of an activity: it shows how long the activity still runs, and goes with it.</summary>
public abstract class UIActivityCard(LobbyActivity activity) : UIEventCardBase
{
    [Field] protected UITextLocalization? countTimeTxt;

    /// <summary>The page shows the card as long as this holds.</summary>
    public bool IsRunning => activity.IsRunning();

    /// <summary>What a tap leads into.</summary>
    public string Popup => activity.Popup;

    protected override RedpointType? Badge => activity.Badge;

    public void OnCell() => Open(Popup);

    /// <summary>Called by the page when it shows the card.</summary>
    public void InitView()
    {
        StopAllRoutines();
        if (countTimeTxt.Alive() && Object.ActiveInHierarchy)
            StartRoutine(CountOneSecond());
    }

    public void RefreshCountDown()
    {
        if (countTimeTxt.Alive())
            activity.ShowLeftTime(countTimeTxt, true);
    }

    /// <summary>Refreshes the time every second until it is over; then the card goes.</summary>
    public IEnumerator CountOneSecond() => Countdown.Run(activity.LeftTime, RefreshCountDown, () => Object.SetActive(false));

    protected override void OnEnable() => InitView();

    protected override void OnDisable() => StopAllRoutines();
}
