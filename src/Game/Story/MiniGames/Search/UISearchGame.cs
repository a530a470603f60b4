using System.Collections;
using System.Numerics;
using Quorvel;
using Quorvel.Scene;
using Quorvel.UI;

/// <summary>Shows the silhouettes of what is to be found, five at a time. What the reader finds flies to its place, and the next one comes.</summary>
public sealed class UISearchGame : Component
{
    private const string STORY_MENU_VIEW = "StoryMenuView", TUTORIAL = "UISearchTutorial";
    private const string Tutorial_Dialog_1 = "MINIGAME_TUTORIAL1", Tutorial_Dialog_2 = "MINIGAME_TUTORIAL2";
    private const int CellHeight = 150, FormalSize = 128, PathPoints = 50;

    /// <summary>Seconds in which a found thing shows in its place.</summary>
    private const float ShowTime = 0.4f;

    [Field] private SceneObject _Content = null!;

    /// <summary>One for each place: its cell with an animator that knows "find" and "add", the picture in it, and the mark of what was found.</summary>
    [Field] private List<Animator> _SearchList = [];

    [Field] private List<Image> _ItemList = [];
    [Field] private List<SceneObject> _FindImageList = [];
    [Field] private Image _FlyTemplate = null!;
    [Field] private GridLayout _ItemGroup = null!;

    /// <summary>Plays the end of the game: "out".</summary>
    [Field] private Animator _CompleteAnim = null!;

    /// <summary>Shows where something was found.</summary>
    [Field] private SceneObject _Fx_ClickItem = null!;

    // Seconds, but for the size and the offsets.
    [Field] private float _OutTime = 0.4f, _InTime = 0.4f, _FlyTime = 0.7f, _CompleteStayTime = 0.6f;
    [Field] private float _flyBiggerTime = 0.2f, _flySmallDelay = 0.05f, _flySmallTime = 0.25f, _flyFormalSizeTime = 0.2f;
    [Field] private float _flyBiggerSize = 1.5f;

    /// <summary>Where the way bends, as parts of it.</summary>
    [Field] private float _flyOffsetX = 0.25f, _flyOffsetY = 0.25f;

    [Field] private Curve? _flyCurve;

    private readonly Queue<Sprite> leftSprites = [];
    private int[] itemPoints = [];
    private int itemCount, findCount, maxPoint;
    private Action? checkFull;
    private SearchGameTutorial? tutorial;

    private static SceneObject? Canvas => UIChiefDirector.Instance?.overlay.Root;

    /// <param name="CheckFull">Called when the last thing lies in its place.</param>
    /// <param name="sprites">The silhouettes, in the order in which the things are looked for.</param>
    public void Init(Action CheckFull, Sprite[] sprites)
    {
        checkFull = CheckFull;
        itemCount = sprites.Length;
        foreach (var sprite in sprites)
            leftSprites.Enqueue(sprite);
        maxPoint = Math.Min(itemCount, _SearchList.Count);
        itemPoints = [.. Enumerable.Range(0, _SearchList.Count)];
        for (var i = 0; i < _SearchList.Count; i++)
            if (i < itemCount)
                ShowNext(i);
            else
                _SearchList[i].Object.SetActive(false);
        FitCells();
        AddTopMenu();
    }

    protected override void OnEnable() => Screen.Resized += FitCells;

    protected override void OnDisable() => Screen.Resized -= FitCells;

    /// <summary>The way out of the story is here, too.</summary>
    public void AddTopMenu() => LoadWidget<UIStoryHUDMenuModern>(STORY_MENU_VIEW)?.HideMenu();

    /// <param name="sourcePos">Of the first thing, in the world.</param>
    /// <returns>False: there is no tutorial, and the reader searches without.</returns>
    public bool AddTutorial(Vector3 sourcePos)
    {
        tutorial = LoadWidget<SearchGameTutorial>(TUTORIAL);
        tutorial?.Init(Tutorial_Dialog_1, ToLocal(sourcePos, _Content.Box));
        tutorial?.Open();
        return tutorial is not null;
    }

    public void RemoveTutorial()
    {
        tutorial?.Object.Destroy();
        tutorial = null;
    }

    /// <summary>The list shows this thing, or has shown it.</summary>
    public bool CanFind(int itemPoint) => itemPoint < maxPoint;

    /// <param name="sourcePos">In the world.</param>
    /// <param name="sprite">As it showed there.</param>
    public void OnFindItem(int itemPoint, Vector3 sourcePos, Sprite? sprite)
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_SearchGameGet");
        var slot = PointToIndex(itemPoint);
        if (itemPoint == 0)
            tutorial?.PreNextStage();

        var flying = _FlyTemplate.Instantiate(_ItemList[slot].Object);
        flying.Object.Name = "FlyItem";
        flying.Sprite = sprite;
        flying.Object.SetActive(true);
        flying.Object.LocalPosition = new Vector3(ToLocal(sourcePos, _ItemList[slot].Object.Box), 0);

        var shine = _Fx_ClickItem.Instantiate(_Content);
        shine.Position = flying.Object.Position;
        shine.SetAsLastSibling();
        shine.SetActive(true);
        Collect(flying, slot);
    }

    /// <summary>The place that shows this thing.</summary>
    public int PointToIndex(int point)
    {
        var index = Array.IndexOf(itemPoints, point);
        if (index < 0)
            LogUtil.Error("Point Not Find " + point);
        return Math.Max(0, index);
    }

    /// <summary>Together the cells reach from edge to edge.</summary>
    private void FitCells()
    {
        if (Canvas is { } canvas)
            _ItemGroup.CellSize = new Vector2(canvas.Box.Width / Math.Clamp(itemCount, 1, _SearchList.Count), CellHeight);
    }

    private static Vector2 ToLocal(Vector3 world, UIRect box) =>
        StoryScene.SceneCamera is { } camera ? box.FromScreen(camera.WorldToScreen(new Vector2(world.X, world.Y))) : default;

    private T? LoadWidget<T>(string name) where T : Component =>
        StoryDisplayManager.Instance.UIManager.LoadThemed<T>(name, _Content);

    private void Collect(Image flying, int slot)
    {
        var thing = flying.Object;
        var (start, target) = (thing.Position, _ItemList[slot].Object.Position);
        // The thing leaps up before it falls into its place, but not over the edge of the screen.
        var height = start.Y - (target.Y - start.Y) * _flyOffsetY;
        if (Canvas is { } canvas && height > canvas.ToWorld(new Vector2(0, canvas.Box.Area.Top)).Y)
            height = start.Y;
        var bend = new Vector3(start.X + (target.X - start.X) * _flyOffsetX, height, start.Z);
        var way = thing.Follow(CurveUtility.GetBezierPoints([start, bend, target], PathPoints), _FlyTime);
        if (_flyCurve is { } curve)
            way.Ease(curve);
        var size = thing.Box;
        new Sequence().For(thing).Append(way)
            .Insert(0, thing.ScaleTo(_flyBiggerSize, _flyBiggerTime))
            .Insert(_flyBiggerTime + _flySmallDelay, thing.ScaleTo(1, _flySmallTime))
            .Insert(_flyBiggerTime + _flySmallTime, Tween.Vector(() => size.Size, value => size.Size = value, new Vector2(FormalSize), _flyFormalSizeTime).For(thing))
            .OnComplete(() =>
            {
                StartRoutine(Finish(slot, flying.Sprite));
                thing.Destroy();
            });
    }

    private IEnumerator Finish(int slot, Sprite? found)
    {
        _ItemList[slot].Sprite = found;
        _ItemList[slot].Alpha = 1;
        _FindImageList[slot].SetActive(true);
        findCount++;
        yield return Update(slot);
        if (findCount != itemCount)
            yield break;
        _ItemGroup.Object.SetActive(false);
        _CompleteAnim.SetBool("out", true);
        yield return Wait.Seconds(_CompleteStayTime);
        checkFull?.Invoke();
    }

    /// <summary>The next silhouette takes the place; only then can its thing be found.</summary>
    private IEnumerator Update(int slot)
    {
        var cell = _SearchList[slot];
        yield return Wait.Seconds(ShowTime);
        if (leftSprites.Count > 0)
            AurivoxAudioManager.Instance.PostUISfxPlay("UI_SearchGameListDisappear");
        cell.SetBool("find", true);
        yield return Wait.Seconds(_OutTime);
        if (leftSprites.Count > 0)
        {
            itemPoints[slot] = maxPoint++;
            ShowNext(slot);
            cell.SetBool("add", true);
            cell.SetBool("find", false);
            yield return Wait.Seconds(_InTime);
            cell.SetBool("add", false);
        }
        else
        {
            _ItemList[slot].Object.SetActive(false);
            _FindImageList[slot].SetActive(false);
        }
        tutorial?.NextStage(Tutorial_Dialog_2);
    }

    private void ShowNext(int slot)
    {
        _ItemList[slot].Sprite = leftSprites.Dequeue();
        _FindImageList[slot].SetActive(false);
    }
}
