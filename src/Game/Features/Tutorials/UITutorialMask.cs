using System.Numerics;
using Quorvel.StoryUI;
using Quorvel.Tutorial;

namespace Quorvel.UI;

/// <summary>Base of the tutorials' overlays: darkens the screen but for a round hole that closes in on a target, which alone can be tapped.</summary>
public abstract class UITutorialMask : Component
{
    /// <summary>The curve of the hole's radius is written in units of so many canvas pixels.</summary>
    private const float RadiusUnit = 1500;

    private const float ArrowHeight = 120;

    /// <summary>Places of targets are measured in it.</summary>
    [Field] protected SceneObject _Content = null!;

    [Field] protected Image _Mask = null!;

    /// <summary>Stands above the hole.</summary>
    [Field] protected SceneObject _Arrow = null!;

    /// <summary>What is told about the target, and its words.</summary>
    [Field] protected SceneObject _DialogObj = null!;

    [Field] protected UIDialogText _DialogText = null!;

    [Field] private Curve? InCurve;

    /// <summary>The hole closes no further.</summary>
    [Field] private float _minRadius = 120;

    [Field] private string _sortingLayer = "Top Layer";
    [Field] private int _soryOrder = 101;

    private float passed;
    private SceneObject? target;

    /// <summary>The target's first one, as long as its tap leads on.</summary>
    private Button? button;

    /// <summary>Enter presses the button also when there is no tutorial.</summary>
    private bool wasDefault;

    /// <summary>What the target's own canvas said before it was lifted; null when it had none.</summary>
    private (string Layer, int Order, bool IsLifted)? targetCanvas;

    /// <summary>Where the hole is, in the mask's own space.</summary>
    protected Vector2 _offsetPos;

    /// <summary>Set to let the hole close in; cleared when it has.</summary>
    protected bool _startLoading;

    /// <summary>What leads on when it is tapped: the words, then what they were about. Null while they are written.</summary>
    public SceneObject? Next => !_DialogObj.ActiveInHierarchy ? target : _DialogText.State == DialogTextState.PostTyping ? _DialogObj : null;

    public virtual void Init() => _Mask.Object.SetActive(false);

    public virtual void Open() { }

    /// <summary>Lifts the target above the mask. Answers its place in the content.</summary>
    public Vector2 AddTargetCanvas(SceneObject? target)
    {
        if (!target.Alive())
            return Vector2.Zero;
        this.target = target;
        targetCanvas = target.Get<Canvas>() is { } own ? (own.SortingLayer, own.Order, own.OverrideSorting) : null;
        var canvas = target.GetOrAdd<Canvas>();
        canvas.SortingLayer = _sortingLayer;
        canvas.Order = _soryOrder;
        canvas.OverrideSorting = true;
        // It may still be on its way into view.
        button = target.GetInChildren<Button>(includeInactive: true);
        button?.Clicked.AddListener(OnTapped);
        wasDefault = button?.IsDefault == true;
        PointAt(PlaceOf(target));
        return _offsetPos;
    }

    public void ResetTargetCanvas(SceneObject? target)
    {
        TamberEventManager.Raise(new UnlockShowInventoryMenuEvent());
        TamberEventManager.Raise(new UnlockShowIdeaBoardMenuEvent());
        this.target = null;
        LetButtonGo();
        if (!target.Alive() || target.Get<Canvas>() is not { } canvas)
            return;
        if (targetCanvas is { } own)
            (canvas.SortingLayer, canvas.Order, canvas.OverrideSorting) = own;
        else
            canvas.Destroy();
    }

    /// <summary>Dims everything but the target: the hole closes in on it. Who reads by key has no other way on, either.</summary>
    protected void ShowHole()
    {
        button?.IsDefault = true;
        _Mask.Object.SetActive(true);
        _Arrow.SetActive(true);
        _startLoading = true;
    }

    /// <summary>Moves the hole, and the arrow with it.</summary>
    protected void PointAt(Vector2 place)
    {
        _offsetPos = place;
        _Arrow.Box.AnchoredPosition = place + new Vector2(0, ArrowHeight);
        _Mask.Hole = (place, _Mask.Hole.Radius);
    }

    /// <summary>Nothing else can be tapped, and it is no longer there: the reader needs another way on.</summary>
    protected virtual void OnTargetGone() { }

    protected override void OnUpdate()
    {
        // Menus slide, windows change their shape.
        if (target is not null && !(target.Alive() && target.ActiveInHierarchy))
        {
            target = null;
            OnTargetGone();
            return;
        }
        if (target is not null && PlaceOf(target) is var place && Vector2.DistanceSquared(place, _offsetPos) > 1)
            PointAt(place);
        if (!_startLoading)
            return;
        passed += Time.Delta;
        var radius = Math.Max(_minRadius, (InCurve?.Evaluate(passed) ?? 0) * RadiusUnit);
        _Mask.Hole = (_offsetPos, radius);
        // A curve that ends above the least radius has closed in all the same.
        if (radius > _minRadius && passed < InCurve?.Length)
            return;
        passed = 0;
        _startLoading = false;
    }

    private void OnTapped()
    {
        // The button's own work may have ended this tutorial and begun the next one, for which the tap isn't meant.
        if (button is null)
            return;
        LetButtonGo();
        TutorialManager.RaiseTutorialEvent(TutorialEvent.ClickAction);
    }

    private void LetButtonGo()
    {
        button?.Clicked.RemoveListener(OnTapped);
        button?.IsDefault = wasDefault;
        button = null;
    }

    private Vector2 PlaceOf(SceneObject target) => _Content.Box.FromScreen(target.Box.ToScreen(Vector2.Zero));
}
