using System.Numerics;

/// <summary>Shows a picture of a telephone in full: a copy grows out of the message, and goes back into it.</summary>
public abstract class UIPhoneFullScreenBlack : Component
{
    [Field] private Image Bg = null!;

    /// <summary>The copy becomes as wide as this.</summary>
    [Field] private UIRect ImageRoot = null!;

    [Field] private Button CloseBtn = null!;
    [Field] private float EnlargeDuration = 0.3f, BgFadeInDuration = 0.2f, ShrinkDuration = 0.2f, BgFadeOutDuration = 0.2f;

    /// <summary>Seconds after the beginning of the way in, or out.</summary>
    [Field] private float BgAppearTime, BgDisappearTime;

    /// <summary>Of the large copy.</summary>
    [Field] private Vector3 TargetPosition;

    private UIPhoneScreen parent = null!;
    private SceneObject? image, imageParent;

    public void Init(UIPhoneScreen phone)
    {
        parent = phone;
        image.Destroy();
        Object.SetActive(false);
        CloseBtn.Clicked.RemoveAllListeners();
        CloseBtn.Clicked.AddListener(OnClose);
    }

    public void ShowImage(SceneObject original)
    {
        if (Object.ActiveSelf)
            return;
        imageParent = original;
        Object.SetActive(true);
        CloseBtn.Object.SetActive(false);
        var size = original.Box.Size;
        var (min, max) = (original.Box.ToScreen(original.Box.Area.Min), original.Box.ToScreen(original.Box.Area.Max));
        image = original.Instantiate(ImageRoot.Object);
        image.Box.AnchorMin = image.Box.AnchorMax = image.Box.Pivot = new Vector2(0.5f, 0.5f);
        image.Box.Size = size;
        image.Box.AnchoredPosition = ImageRoot.FromScreen((min + max) / 2) - ImageRoot.Area.Center;
        DoEnlargeAnim(image, () => CloseBtn.Object.SetActive(true));
    }

    private void OnClose()
    {
        CloseBtn.Object.SetActive(false);
        if (image.Alive() && imageParent.Alive())
            DoShrinkAnim(image, imageParent, OnClosed);
        else
            OnClosed();
    }

    private void DoEnlargeAnim(SceneObject shown, Action callBack)
    {
        Bg.Alpha = 0;
        // A picture without a width can't grow.
        var scale = shown.Box.Width > 0 ? ImageRoot.Width / shown.Box.Width : 1;
        new Sequence()
            .Append(ScaleTo(shown, scale, EnlargeDuration))
            .Insert(0, MoveTo(shown, new Vector2(TargetPosition.X, TargetPosition.Y), EnlargeDuration))
            .Insert(BgAppearTime, Bg.FadeTo(1, BgFadeInDuration))
            .OnComplete(callBack).For(Object);
    }

    /// <param name="target">Where the picture came from.</param>
    private void DoShrinkAnim(SceneObject shown, SceneObject target, Action callBack)
    {
        var place = ImageRoot.FromScreen(target.Box.ToScreen(target.Box.Area.Center)) - ImageRoot.Area.Center;
        new Sequence()
            .Append(ScaleTo(shown, 1, ShrinkDuration))
            .Insert(0, MoveTo(shown, place, ShrinkDuration))
            .Insert(BgDisappearTime, Bg.FadeTo(0, BgFadeOutDuration))
            .OnComplete(callBack).For(Object);
    }

    private void OnClosed()
    {
        image.Destroy();
        image = imageParent = null;
        Object.SetActive(false);
        parent.Resume();
    }

    private static Tween ScaleTo(SceneObject target, float scale, float seconds) =>
        Tween.Float(() => target.LocalScale.X, value => target.LocalScale = new Vector2(value, value), scale, seconds).For(target);

    private static Tween MoveTo(SceneObject target, Vector2 place, float seconds) =>
        Tween.Vector(() => target.Box.AnchoredPosition, value => target.Box.AnchoredPosition = value, place, seconds).For(target);
}

public sealed class UIPhoneChatFullScreenBlack : UIPhoneFullScreenBlack;

public sealed class UIPhoneSocialPlatformFullScreenBlack : UIPhoneFullScreenBlack;
