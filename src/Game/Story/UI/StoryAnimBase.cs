using Quorvel;

/// <summary>
/// Base of nearly every widget of a story. Its owner makes it once and shows it again and again: <see cref="PostClose"/> ends all that it
/// still had running and only switches it off.
/// </summary>
public abstract class StoryAnimBase : Component
{
    protected readonly TweenRecorder _tweenRecorder = new();

    public virtual void PreOpen() { }

    /// <summary>The way in has played.</summary>
    public virtual void PostOpen() { }

    public virtual void Open() { }

    public virtual void PreClose() { }

    /// <summary>The way out has played.</summary>
    public virtual void PostClose()
    {
        _tweenRecorder.KillAllTweens();
        Object.SetActive(false);
    }

    public virtual void Close() { }

    public virtual void Init() { }

    /// <summary>Its way in plays from the beginning, also when it shows already or is just leaving.</summary>
    protected void ShowAnew()
    {
        Object.SetActive(false);
        Object.SetActive(true);
    }

    /// <summary>Seconds of game time. Not called any more once the widget has closed.</summary>
    public Tween DODelay(float duration, Action callback) => _tweenRecorder.DODelay(duration, callback).OwnedBy(Object);

    /// <summary>The tween ends with the widget.</summary>
    public void RecordTween(Tween? newTween) => _tweenRecorder.RecordTween(newTween?.OwnedBy(Object));
}
