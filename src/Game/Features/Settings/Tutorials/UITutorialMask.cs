using System.Numerics;
using Quorvel.StoryUI;
using Quorvel.Tutorial;

namespace Quorvel.UI;

/// <summary>Base of the tutorials' overlays: darkens the screen but for a round hole that closes in on a target, which alone can be tapped.</summary>
public abstract class UITutorialMask : Component
{
    /// <summary>The curve of the hole's radius is written in units of so many canvas pixels.</summary>
    private const float RadiusUnit = 1500;

    /// <summary>Places of targets are measured in it.</summary>
    [Field] protected SceneObject _Content = null!;

    [Field] protected Image _Mask = null!;
    [Field] private Curve? InCurve;

    /// <summary>The hole closes no further.</summary>
    [Field] private float _minRadius = 120;

    [Field] private string _sortingLayer = "Top Layer";
    [Field] private int _soryOrder = 101;

    private Material? hole;
    private float passed;

    /// <summary>Where the hole is, in the mask's own space.</summary>
    protected Vector2 _offsetPos;

    /// <summary>Set to let the hole close in; cleared when it has.</summary>
    protected bool _startLoading;

    public virtual void Init()
    {
        _Mask.Object.SetActive(false);
        _Mask.Material = hole ??= new Material(Shaders.RoundHole);
    }

    public virtual void Open() { }

    /// <summary>Lifts the target above the mask. Answers its place in the content.</summary>
    public Vector2 AddTargetCanvas(SceneObject? target)
    {
        if (!target.Alive())
            return Vector2.Zero;
        var canvas = target.GetOrAdd<Canvas>();
        canvas.SortingLayer = _sortingLayer;
        canvas.Order = _soryOrder;
        canvas.OverrideSorting = true;
        var button = target.GetInChildren<Button>();
        button?.Clicked.AddListener(OnTapped);
        return _Content.Box.FromScreen(target.Box.ToScreen(Vector2.Zero));

        void OnTapped()
        {
            button!.Clicked.RemoveListener(OnTapped);
            TutorialManager.RaiseTutorialEvent(TutorialEvent.ClickAction);
        }
    }

    public void ResetTargetCanvas(SceneObject? target)
    {
        TamberEventManager.Raise(new UnlockShowInventoryMenuEvent());
        TamberEventManager.Raise(new UnlockShowIdeaBoardMenuEvent());
        if (target.Alive() && target.Get<Canvas>() is { } canvas)
            canvas.Destroy();
    }

    protected override void OnUpdate()
    {
        if (!_startLoading || hole is null)
            return;
        passed += Time.Delta;
        var radius = Math.Max(_minRadius, (InCurve?.Evaluate(passed) ?? 0) * RadiusUnit);
        hole.SetVector("_Center", new Vector4(_offsetPos, 0, 0));
        hole.SetFloat("_Radius", radius);
        Redraw.Request();
        // A curve that ends above the least radius has closed in all the same.
        if (radius > _minRadius && passed < InCurve?.Length)
            return;
        passed = 0;
        _startLoading = false;
    }
}
