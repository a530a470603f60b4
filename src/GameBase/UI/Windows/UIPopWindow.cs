using Quorvel;
using Quorvel.UI;

/// <summary>An example to begin a view with that slides: its button sets a tween going, which ends with the view.</summary>
public sealed class UIPopWindow : UITweenAnimationView
{
    [Field] private Button Move = null!;

    /// <summary>What the button moves.</summary>
    [Field("Object")] private SceneObject moved = null!;

    public static void Test() => WindowManager.Instance?.LoadPanel<UIPopWindow>("UIPopTry1")?.Open();

    public void OnButton() => RecordTween(new Sequence().Append(moved.MoveLocalXTo(400, 10))
        .OnComplete(static () => LogUtil.Error("OnComplete")).OnKill(static () => LogUtil.Error("OnKill")));

    protected override void OnCreate()
    {
        base.OnCreate();
        Move.Clicked.AddListener(OnButton);
    }
}
