/// <summary>One of the views at a chapter's end. Done when its object is switched off.</summary>
public abstract class UICompleteViewBase : StoryAnimBase
{
    protected string _storyCode = "";

    /// <summary>The chapter that has ended, counted from 1.</summary>
    protected int _endChapterIndex;

    protected Action? _homeCallback, _nextCallback;

    /// <summary>For the last of the views, which leads on. It calls one of these before it closes.</summary>
    public virtual void SetAsFinalView(Action homeCallback, Action nextCallback) =>
        (_homeCallback, _nextCallback) = (homeCallback, nextCallback);

    public virtual void InitData(string storyCode, int endChapter) => (_storyCode, _endChapterIndex) = (storyCode, endChapter);
}
