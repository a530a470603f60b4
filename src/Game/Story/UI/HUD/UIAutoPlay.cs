using Quorvel;

/// <summary>Play and pause, while the story reads itself.</summary>
public abstract class UIAutoPlay : StoryAnimBase
{
    private const string OUT_ANIM_NAME = "out";

    [Field] private Animator? _anim;

    /// <summary>Opens the view, too.</summary>
    public virtual void Init(LineGroupAutoPlay group) { }

    public override void Open() => Object.SetActive(true);

    public override void Close() => _anim?.Play(OUT_ANIM_NAME);

    protected override void OnEnable() => TamberEventManager.Raise(new HideHUDMenuEvent());

    protected override void OnDisable() => TamberEventManager.Raise(new ShowHUDMenuEvent());
}
