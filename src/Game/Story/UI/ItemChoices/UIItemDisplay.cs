using Quorvel;
using Quorvel.UI;

/// <summary>A choice that shows a thing in place of somebody who asks: still, or moving before a camera of its own.</summary>
public abstract class UIItemDisplay : UIDefaultMainChoice
{
    private const string AnimPostFix = "_Anim";

    [Field] private SceneObject ItemImageRoot = null!;
    [Field] private Image ItemImage = null!;

    /// <summary>Shows a moving thing.</summary>
    [Field] private RawImage ItemAnim = null!;

    [Field] private UITextLocalization TitleText = null!;

    /// <summary>Seconds until the way out begins, and of that.</summary>
    protected const float DELAY_ANIM_TIME = 0.25f, OUT_ANIM_TIME = 0.15f;

    /// <summary>The next line speaks of the thing: it isn't put away.</summary>
    protected bool isStaying;

    private Animator? anim;

    private static StoryDirector Director => StoryDirector.Instance;

    /// <summary>The parameter that names the thing.</summary>
    protected abstract string ItemParameter { get; }

    public override void Init(LineGroupChoice lgc)
    {
        base.Init(lgc);
        var parameters = lgc.ChoiceParamDict ?? [];
        ShowItem(parameters);
        if (parameters.TryGetValue(CommandConstants.TITLE, out var title))
            StoryUtility.SetTextLocalization(TitleText, title);
        else
            // Nobody else asks the question.
            TitleText.ShowWords(StoryUtility.TextOf(lgc.PromptLine?.GetDialogue() ?? ""));
        FitButtons(Object);
        PlayButtonShowAnimation();
        TamberEventManager.Raise(new OpenItemDisplayViewEvent());
    }

    public override void Close()
    {
        base.Close();
        if (!isStaying)
            Tweens.Call(DELAY_ANIM_TIME, () => anim?.Play("leave")).For(Object);
    }

    public override void PostClose()
    {
        base.PostClose();
        TamberEventManager.Raise(new ItemDisplayEvent());
    }

    /// <summary>Ends the line, also when it doesn't concern this display.</summary>
    public virtual void ItemAction(LineItemDisplay lid) => lid.EndExecute();

    /// <summary>A still picture stands there.</summary>
    protected virtual void OnPictureLoaded(Image image) { }

    protected SceneObject Title => TitleText.Object;

    protected override void OnCreate() => anim = Get<Animator>();

    protected override void OnEnable()
    {
        base.OnEnable();
        TamberEventManager.Raise(new HideHUDMenuEvent());
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        TamberEventManager.Raise(new ShowHUDMenuEvent());
    }

    protected void ShowItem(IReadOnlyDictionary<string, string> parameters)
    {
        ItemAnim.Object.SetActive(false);
        ItemImageRoot.SetActive(false);
        if (parameters.TryGetValue(ItemParameter, out var item))
            LoadItem(item, parameters.GetValueOrDefault(CommandConstants.CROSSTYPE, ""));
    }

    private void LoadItem(string item, string crossType)
    {
        ANTLRUtility.AnalysisCrossType(crossType, out var type, out var character);
        var name = Director.SexChooseItem(item, type, character);
        var path = ResourcesRoute.StoryItems(Director.StoryCode, name);
        if (name.EndsWith(AnimPostFix))
        {
            var area = ItemAnim.Box.Area;
            var film = new ItemDisplayEvent
            {
                IsDisplayItem = true,
                ItemObj = ResourcesAsset.Load<SceneObject>(path),
                Size = ((int)MathF.Ceiling(area.Width), (int)MathF.Ceiling(area.Height)),
            };
            TamberEventManager.Raise(film);
            ItemAnim.Texture = film.Texture;
            ItemAnim.Object.SetActive(film.Texture is not null);
            return;
        }
        ItemImage.Sprite = ResourcesAsset.Load<Sprite>(path);
        // A thing without a picture leaves the question and its answers.
        ItemImageRoot.SetActive(ItemImage.Sprite is not null);
        if (ItemImage.Sprite is not null)
            OnPictureLoaded(ItemImage);
    }
}

/// <summary>A picture from the story's things, in a frame or without one.</summary>
public sealed class UIItemDisplayModern : UIItemDisplay
{
    /// <summary>The picture must fit in it.</summary>
    [Field] private UIRect BackGround = null!;

    [Field] private SceneObject ImageBackGround = null!;

    protected override string ItemParameter => CommandConstants.FILE;

    protected override void OnPictureLoaded(Image image)
    {
        var isFramed = LineGroupChoice.ChoiceParamDict?.GetValueOrDefault(CommandConstants.ADDITION) != "NoFrame";
        ImageBackGround.SetActive(isFramed);
        image.SetNativeSize();
        var (room, size) = (BackGround.Area.Size, image.Box.Area.Size);
        image.Object.LocalScale = !isFramed && (size.X > room.X || size.Y > room.Y)
            ? new System.Numerics.Vector2(Math.Min(room.X / size.X, room.Y / size.Y), room.Y / size.Y)
            : System.Numerics.Vector2.One;
    }
}

/// <summary>
/// A thing that the reader has gathered, with what the reader knows of it by now. One display serves one choice; it stays while the picked
/// route speaks of the thing.
/// </summary>
public sealed class UIItemDisplayExModern : UIItemDisplay
{
    [Field] private SceneObject ButtonListObj = null!, DesObj = null!;
    [Field] private UITextLocalization DesText = null!;

    protected override string ItemParameter => CommandConstants.ITEM;

    public override void Init(LineGroupChoice lgc)
    {
        ButtonListObj.SetActive(true);
        DesObj.SetActive(false);
        base.Init(lgc);
    }

    /// <summary>Only the thing: the question has been answered.</summary>
    public void ShowAgain(LineGroupChoice choice)
    {
        HideQuestion();
        ShowItem(choice.ChoiceParamDict!);
    }

    public override void OnContinueStory(int index)
    {
        // A route begins with its letter.
        isStaying = LineGroupChoice.Routes.ElementAtOrDefault(index)?.LineChildren.ElementAtOrDefault(1) is LineItemDisplay;
        base.OnContinueStory(index);
    }

    public override void ItemAction(LineItemDisplay lid)
    {
        isStaying = lid.GoesOn;
        if (!lid.IsDescription)
        {
            Leave(lid.EndExecute);
            return;
        }
        HideQuestion();
        DesObj.SetActive(true);
        var (director, item) = (StoryDirector.Instance, lid.Choice?.ChoiceParamDict![ItemParameter] ?? "");
        var progress = Quorvel.UserData.PlayerDataManager.Instance.GetStoryItem(director.StoryCode, item)?.ItemProgress ?? 0;
        StoryUtility.SetTextLocalization(DesText, director.StoryConfig?.GetConfigItem(item)?.GetDescription(progress) ?? "");
        Layout.RebuildNow(DesObj.Box);
    }

    /// <summary>The reader has read about the thing.</summary>
    public void ExecuteNextLine()
    {
        DesObj.SetActive(false);
        Leave(StoryDirector.Instance.ScriptInterpreter.EndExecute);
    }

    public override void PostClose()
    {
        base.PostClose();
        Object.Destroy();
    }

    protected override void OnContinueStoryComplete()
    {
        if (isStaying)
            HideQuestion();
        else
            base.OnContinueStoryComplete();
    }

    private void HideQuestion()
    {
        Title.SetActive(false);
        ButtonListObj.SetActive(false);
    }

    private void Leave(Action goOn)
    {
        if (isStaying)
        {
            goOn();
            return;
        }
        Close();
        Tweens.Call(DELAY_ANIM_TIME + OUT_ANIM_TIME, () =>
        {
            PostClose();
            goOn();
        }).OwnedBy(Object);
    }
}
