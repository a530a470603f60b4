using System.Numerics;
using Quorvel;
using Quorvel.MiniGame;
using Quorvel.Scene;

/// <summary>Let the first thing glow: the reader is shown how it is done.</summary>
public sealed class SearchGameTutorialLightingEvent : TamberGameEvent;

/// <summary>The room of a search, laid over the background. Knows its things, and hints at one when the reader finds nothing for a while.</summary>
public sealed class SearchGameTrigger : Component, IPointerClick
{
    /// <summary>Half of the 96 pixels that a finger needs, in the world.</summary>
    private const float Reach = 0.48f;

    /// <summary>How far from the edge of a narrow window a thing stays.</summary>
    private const float Margin = 0.6f;

    [Field] private List<SearchItemBlack> _ItemList = [];

    /// <summary>Hundredths of a unit by which the camera looks aside; 0: not at all.</summary>
    [Field("_CameraOffsetX")] public float CameraOffsetX { get; private set; }

    /// <summary>Seconds without a find until the hint.</summary>
    [Field] private float _ClickTempTime = 12;

    /// <summary>How the first thing glows in the tutorial: its movement and, by name, its shader.</summary>
    [Field] private AnimationClips? _LightController;

    [Field] private string _LightMaterial = "";

    /// <summary>The hint, and what is left of it for a moment when it goes.</summary>
    [Field] private SceneObject? _Fx_Idle, _Fx_Out;

    [Field] private SceneObject? _ArrowAnim;

    private SearchGame? game;
    private SceneObject? idleFX, outFX;
    private float timer;

    /// <summary>Where the things lie in a window that sees the whole room.</summary>
    private Vector3[] places = [];
    private bool isInIdle, isInArrowIdle, isInTutorial;

    public void Init(SearchGame Controller)
    {
        game = Controller;
        for (var point = 0; point < _ItemList.Count; point++)
            _ItemList[point].Init(point, OnItemClick);
        places = [.. _ItemList.Select(static item => item.Object.Position)];
        KeepInView();
        idleFX = Make(_Fx_Idle);
        outFX = Make(_Fx_Out);
        _ArrowAnim?.SetActive(false);
    }

    /// <summary>How many things there are to find.</summary>
    public int GetActiveCount() => _ItemList.Count(static item => item.IsFindable);

    public Sprite[] GetItemBlackSprites() => [.. _ItemList.Where(static item => item.IsFindable).Select(static item => item.BlackImage!)];

    public Sprite? GetItemSprite(int point) => _ItemList[point].Sprite;

    /// <summary>In the world.</summary>
    public Vector3 GetFirstItemPos() => _ItemList[0].Object.Position;

    /// <summary>The first that is still hidden; null when all have been found.</summary>
    public SearchItemBlack? GetActiveItem() => _ItemList.Find(static item => item.IsFindable);

    /// <summary>The first one that the list below shows.</summary>
    public SearchItemBlack? GetNextItem() =>
        _ItemList.Where((item, point) => item.IsFindable && (isInTutorial ? point == 0 : game?.CanFind(point) == true)).FirstOrDefault();

    public void SetInTutorial(bool isInTutorial) => this.isInTutorial = isInTutorial;

    public void OnItemClick(int point)
    {
        var item = _ItemList[point];
        if ((isInTutorial && point != 0) || game?.TryFindItem(point, item.Object.Position, item.Sprite) != true)
            return;
        timer = 0;
        if (isInIdle || isInArrowIdle)
            ClearIdleFX();
        isInIdle = isInArrowIdle = false;
        item.Object.SetActive(false);
    }

    /// <summary>A tap on nothing in particular.</summary>
    public void OnClickEmpty() => AurivoxAudioManager.Instance.PostUISfxPlay("UI_SearchGameClick");

    public void ShowIdleFX()
    {
        if (GetActiveItem() is not { } hidden)
            return;
        Put(idleFX, hidden.Object, isShown: true);
        Put(outFX, hidden.Object, isShown: false);
    }

    public void ClearIdleFX()
    {
        // Both effects outlive the thing that they stand at.
        foreach (var effect in (SceneObject?[])[idleFX, outFX])
            effect?.SetParent(Object);
        outFX?.SetActive(true);
        idleFX?.SetActive(false);
        _ArrowAnim?.SetActive(false);
    }

    public void ShowIdleArrow()
    {
        if (GetActiveItem() is not { } hidden || _ArrowAnim is null)
            return;
        _ArrowAnim.SetParent(hidden.Object, keepWorldPlace: false);
        _ArrowAnim.LocalPosition = new Vector3(0, 1.7f, -1);
        _ArrowAnim.SetActive(true);
        _ArrowAnim.SetParent(hidden.Object.Parent);
        isInArrowIdle = true;
    }

    public void StartLighting()
    {
        if (_ItemList.FirstOrDefault()?.Object is not { ActiveSelf: true } first)
            return;
        if (first.Get<SpriteRenderer>() is { } shown && Shaders.Find(_LightMaterial) is { } shader)
            shown.Material = new Material(shader);
        first.GetOrAdd<Animator>().Clips = _LightController;
    }

    void IPointerClick.OnPointerClick(PointerEvent pointer) => OnClickEmpty();

    protected override void OnEnable()
    {
        PointerRouter.WorldHitTest = FindAt;
        Screen.Resized += KeepInView;
        this.Listen<SearchGameTutorialLightingEvent>(OnLighting);
    }

    protected override void OnDisable()
    {
        PointerRouter.WorldHitTest = null;
        Screen.Resized -= KeepInView;
    }

    protected override void OnUpdate()
    {
        if (game is null)
            return;
        if (!Focus.ShowsRing && (Input.WasPressed(Key.Enter) || Input.WasPressed(Key.Space)))
            TakeShown();
        if (isInTutorial || isInIdle)
            return;
        timer += Time.Delta;
        if (timer <= _ClickTempTime)
            return;
        isInIdle = true;
        ShowIdleFX();
    }

    /// <summary>Who reads by key can't look for anything, but takes what the tutorial or the hint shows.</summary>
    private void TakeShown()
    {
        var shown = isInTutorial ? _ItemList[0] : isInIdle ? GetActiveItem() : null;
        if (shown is not null && StoryScene.SceneCamera is { } camera
            && PointerRouter.HitTest(camera.WorldToScreen(new Vector2(shown.Object.Position.X, shown.Object.Position.Y))) == shown.Object)
            OnItemClick(_ItemList.IndexOf(shown));
    }

    private void OnLighting(SearchGameTutorialLightingEvent _) => StartLighting();

    /// <summary>The nearest thing under the finger, else the room itself.</summary>
    private SceneObject? FindAt(Vector2 screen)
    {
        if (StoryScene.SceneCamera is not { } camera)
            return null;
        var finger = camera.ScreenToWorld(screen);
        return _ItemList.Select(item => (item, Distance: item.DistanceTo(finger, Reach))).Where(static found => found.Distance is not null)
            .OrderBy(static found => found.Distance).Select(static found => found.item.Object).FirstOrDefault() ?? Object;
    }

    /// <summary>A narrow window sees less of the room: what lies beside the view moves to its edge.</summary>
    private void KeepInView()
    {
        if (StoryScene.SceneCamera is not { } camera)
            return;
        var view = camera.View;
        foreach (var (item, place) in _ItemList.Zip(places))
            item.Object.Position = place with { X = Math.Clamp(place.X, view.X + Margin, Math.Max(view.X + Margin, view.Right - Margin)) };
    }

    private SceneObject? Make(SceneObject? template)
    {
        if (template is null)
            return null;
        var effect = template.Instantiate(Object);
        effect.SetLayerRecursively(Object.Layer);
        effect.SetActive(false);
        return effect;
    }

    private static void Put(SceneObject? effect, SceneObject at, bool isShown)
    {
        if (effect is null)
            return;
        effect.SetParent(at, keepWorldPlace: false);
        effect.LocalPosition = Vector3.Zero;
        // As large at a small thing as at a large one.
        effect.LocalScale = Vector2.One / at.WorldScale;
        effect.SetActive(isShown);
    }
}
