using Quorvel;
using Quorvel.UI;

public enum DialogTextState
{
    /// <summary>The text is there, but hidden.</summary>
    PreTyping,

    /// <summary>Far enough for a tap to show the rest.</summary>
    Typing,

    PostTyping,
}

/// <summary>The text of dialogue boxes and letters. Shows a page letter by letter; one with moving words shows at once.</summary>
public sealed class UIDialogText : Component
{
    private static readonly Dictionary<string, TextEffectKind> strToEffectType = new()
    {
        ["jitter"] = TextEffectKind.Sketch,
        ["attention"] = TextEffectKind.Waves,
    };

    [Field] private Label tmpText = null!;
    [Field] private UITextLocalization textLocalization = null!;
    [Field] public Typewriter tmpTypeWriter = null!;

    private string dialogueText = "";
    private Action? callWhenStateChange;
    private Tween? typingLock;

    public Label TmpText => tmpText;

    public DialogTextState State { get; private set; }

    /// <summary>A tap on the last page, once it shows, does nothing.</summary>
    public bool ShouldHaveNoReaction { get; set; }

    /// <summary>Sets a page, hidden, with its place already taken.</summary>
    public void Init(string text)
    {
        StopTyping();
        SetDialogueText(text);
        tmpText.Text = dialogueText.Replace('^', ' ');
        tmpText.Reveal = int.MaxValue;
        Layout.RebuildNow(Box);
        ChangeState(DialogTextState.PreTyping);
        HideText();
    }

    /// <param name="onComplete">Called once the whole page shows; not when another page takes its place before.</param>
    public void StartEffects(Action onComplete)
    {
        StopTyping();
        ShowText();
        if (HasEffect)
            PlayEffect(onComplete);
        else
            PlayTypewriter(onComplete);
    }

    public void ShowTextImmediately(Action onComplete)
    {
        StopTyping();
        ShowText();
        PlayEffect(onComplete);
    }

    public void InstantDisplayText(string text)
    {
        SetDialogueText(text);
        tmpText.Text = dialogueText;
    }

    public void ShowText() => tmpText.Alpha = 1;

    public void HideText() => tmpText.Alpha = 0;

    public void RegisterChangeState(Action call) => callWhenStateChange = call;

    public void SetItalics(bool isItalics) => tmpText.Italic = isItalics;

    public float GetSizeDeltaY() => Box.Height;

    /// <summary>The height that the area will have for another text.</summary>
    public float HeightFor(string text) => Math.Max(tmpText.HeightOf(text), Get<LayoutElement>()?.MinHeight ?? 0);

    /// <summary>Leans back a little, then goes to the height.</summary>
    public Tween ChangeVerticalSize(float targetY, Action onEnd)
    {
        var settings = DialogBoxSettings.Current;
        var height = Box.Height;
        var bounce = targetY >= height ? settings.EnlargeBounceOffset : -settings.EnlargeBounceOffset;
        var distance = settings.EnlargeBounceOffset + Math.Abs(targetY - height);
        var stretch = HeightTo(targetY, settings.EnlargeSpeed > 0 ? distance / settings.EnlargeSpeed : 0);
        if (settings.EnlargeCurve is { } curve)
            stretch.Ease(curve);
        return new Sequence().Append(HeightTo(height + bounce, settings.EnlargeBounceDuration)).Append(stretch).OnComplete(onEnd);
    }

    protected override void OnDisable() => StopTyping();

    private UIRect Box => Object.Box;

    private bool HasEffect => dialogueText.Contains("<effect=") && dialogueText.Contains("</effect>");

    private Tween HeightTo(float height, float seconds) => Tween.Float(() => Box.Height, value => Box.Height = value, height, seconds).For(Object);

    /// <summary>Texts that stand in the script already are put in as they are; others are looked up, and get the reader's names here.</summary>
    private void SetDialogueText(string text) =>
        dialogueText = textLocalization.AsItIs ? text : ANTLRUtility.InsertCustomAttributes(textLocalization.GetTranslateText(text)) ?? "";

    private void PlayEffect(Action onComplete)
    {
        foreach (var tag in TextSplitTool.FindTags(dialogueText).Where(static tag => tag.Text.StartsWith("<effect=")))
        {
            var name = tag.Text["<effect=".Length..^1];
            if (strToEffectType.TryGetValue(name, out var kind))
                TextEffect.Define(name, TextEffectsSettings.Current.GetTextEffect(kind));
            else
                LogUtil.Error("[Script] 没有定义字体类型effect：" + name);
        }
        tmpText.Text = dialogueText;
        tmpText.Reveal = int.MaxValue;
        FinishTyping(onComplete);
    }

    private void PlayTypewriter(Action onComplete)
    {
        var settings = TextEffectsSettings.Current;
        var duration = Typewriter.DurationOf(dialogueText, settings.TypeWriterSpeed);
        typingLock = Tweens.Call(duration * settings.TypeWriterLockFraction, () => ChangeState(DialogTextState.Typing));
        tmpTypeWriter.Play(dialogueText, settings.TypeWriterSpeed, () => FinishTyping(onComplete));
    }

    private void FinishTyping(Action onComplete)
    {
        typingLock?.Kill();
        ChangeState(DialogTextState.PostTyping);
        onComplete();
    }

    private void StopTyping()
    {
        typingLock?.Kill();
        tmpTypeWriter.Skip(callsEnd: false);
    }

    private void ChangeState(DialogTextState state)
    {
        State = state;
        callWhenStateChange?.Invoke();
    }
}
