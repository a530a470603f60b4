using Quorvel;
using Quorvel.Config;

/// <summary>A button of the story's bottom menu.</summary>
public abstract class UIBottomMenuBase : Component
{
    private const string IS_SHOW = "IsShow";

    [Field] private Button _Button = null!;
    [Field] private Animator? _Anim;
    [Field] private StoryBottomMenuItem _MenuType;

    public StoryBottomMenuItem MenuType => _MenuType;

    public virtual void Init()
    {
        _Button.Clicked.RemoveAllListeners();
        _Button.Clicked.AddListener(OnClick);
    }

    public virtual void OnClick() { }

    public virtual void Hide() => _Anim?.SetBool(IS_SHOW, false);

    public virtual void Show() => _Anim?.SetBool(IS_SHOW, true);
}
