using Quorvel.UI;

/// <summary>A line at the top of the story's screen. The screen keeps one and shows it again and again.</summary>
public sealed class UIPopCommonTopMessage : StoryAnimBase
{
    [Field] private float duration = 1.5f;
    [Field] private UITextLocalization desc = null!;
    [Field] private float IN_TIME = 0.5f;

    private Animator? anim;

    /// <param name="text">A text id with one parameter.</param>
    public void Init(string text, string key, string param)
    {
        desc.text = text;
        desc.SetParam(key, param, refresh: true);
    }

    public override void Open()
    {
        Object.SetActive(true);
        DODelay(IN_TIME, PostOpen);
    }

    public override void PostOpen() => DODelay(duration, Close);

    public override void Close()
    {
        if (anim.Alive())
            anim.Play("out");
        else
            PostClose();
    }

    public override void PostClose()
    {
        base.PostClose();
        UIPopCache.Instance.ClosePop();
    }

    protected override void OnCreate() => anim = Get<Animator>();
}
