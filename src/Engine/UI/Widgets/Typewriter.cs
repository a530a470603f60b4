namespace Fablet.Engine;

/// <summary>Shows its label's text letter by letter. Switched off midway, it shows all and calls nobody.</summary>
public sealed class Typewriter : Component
{
    [Field("label")] private Label? label;
    private Action? onEnd;
    private float duration, elapsed;

    public bool IsTyping { get; private set; }

    /// <summary>The object's own label unless the template names another.</summary>
    private Label Label => label ??= Get<Label>() ?? throw new InvalidOperationException($"The typewriter \"{Name}\" has no label.");

    /// <summary>How long a text takes, in seconds. Its tags count as if they were typed, too.</summary>
    public static float DurationOf(string text, float charactersPerSecond) =>
        charactersPerSecond > 0 ? text.Length / charactersPerSecond : 0;

    /// <summary>Starts with an empty label, in the next frame or as soon as the object is active.</summary>
    /// <param name="onEnd">Called once all stands there, never inside this call.</param>
    public void Play(string text, float charactersPerSecond, Action? onEnd = null)
    {
        Label.Text = text;
        Label.Reveal = 0;
        (duration, elapsed) = (DurationOf(text, charactersPerSecond), 0);
        this.onEnd = onEnd;
        IsTyping = true;
    }

    /// <summary>Shows the whole text now.</summary>
    /// <param name="callsEnd">Whether that counts as the end of typing.</param>
    public void Skip(bool callsEnd)
    {
        Label.Reveal = int.MaxValue;
        var end = IsTyping && callsEnd ? onEnd : null;
        IsTyping = false;
        onEnd = null;
        // The callback may well start the next text.
        end?.Invoke();
    }

    protected internal override void OnUpdate()
    {
        if (!IsTyping)
            return;
        elapsed += Time.Delta;
        if (elapsed >= duration)
            Skip(callsEnd: true);
        else
            Label.Reveal = (int)(Label.Layout.Text.Length * elapsed / duration);
    }

    protected internal override void OnDisable()
    {
        if (IsTyping)
            Skip(callsEnd: false);
    }
}
