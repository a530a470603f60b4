using System.Runtime.CompilerServices;
using Quorvel;

/// <summary>The widgets of the story screen. Lives on the display facade's object and is made anew for each story scene.</summary>
public class StoryUIManager : Component
{
    /// <summary>Catches the taps that go anywhere. Null without a story screen.</summary>
    public UIScreenBtn? ScreenBtn { get; protected set; }

    public virtual void Init() { }

    public virtual void CloseAllUI() => NotBuilt();

    public virtual void ResetDialogFlow() => NotBuilt();

    public virtual void CloseCurDialogue() => NotBuilt();

    // The operations below get the line that shows something. Those that the reader closes end the line themselves.

    public virtual void DisplayAddAttributeMessage(LineAttribute line) => NotBuilt();

    public virtual void DisplaySubAttributeMessage(LineAttribute line) => NotBuilt();

    public virtual void DisplayCommonPopup(LinePopup line) => NotBuilt();

    public virtual void DisplayAchievementPopup(LinePopup line) => NotBuilt();

    public virtual void RemoveAllPopup() => NotBuilt();

    /// <summary>Ends the line when the view is closed.</summary>
    public virtual void DisplayComputerSearchView(LineSearchView line) => NotBuilt(line.EndExecute);

    /// <summary>Ends the line when the text has been read.</summary>
    public virtual void DisplayTitleMessageText(LineSearchText line) => NotBuilt(line.EndExecute);

    /// <summary>Ends the line when the text is gone; at once when there is none.</summary>
    public virtual void RemoveAllSearchText() => NotBuilt(EndCurrentLine);

    /// <summary>Ends the line.</summary>
    public virtual void DisplayItemChoiceAction(LineItemDisplay line) => NotBuilt(line.EndExecute);

    /// <param name="shouldEndExecute">Closing the view ends the current line.</param>
    public virtual void DisplayInventoryView(bool shouldEndExecute, bool openFormStory, string? itemName) =>
        NotBuilt(shouldEndExecute ? EndCurrentLine : null);

    /// <param name="shouldEndExecute">Closing the view ends the current line.</param>
    public virtual void DisplayIdeaBoard(bool shouldEndExecute, UnlockWhenType unlockWhenType, string conditionParam, bool openFormStory) =>
        NotBuilt(shouldEndExecute ? EndCurrentLine : null);

    /// <summary>Ends the line when the view is closed.</summary>
    public virtual void OpenPosterView(LineOpenPoster line) => NotBuilt(line.EndExecute);

    /// <summary>Ends the line when the text stands in the letter or article.</summary>
    public virtual void AddLetterLine(LineFullLine line) => NotBuilt(line.EndExecute);

    public virtual void InstantAddLetterLine(string text) => NotBuilt();

    public virtual void EndLetter(Action onFinish) => NotBuilt(onFinish);

    public virtual void EndArticle(Action onFinish) => NotBuilt(onFinish);

    public virtual void EndWriteLetter(Action onFinish) => NotBuilt(onFinish);

    public virtual void InstantEndWriteLetter(Action onFinish) => NotBuilt(onFinish);

    public virtual void DestoryLetter() => NotBuilt();

    public virtual void InstantDestoryLetter() => NotBuilt();

    /// <summary>Lets the reader pick among the components on show; the view ends the block's question.</summary>
    public virtual void DisplayComponentChoice(LineGroupComponentChoice group) => NotBuilt(EndCurrentLine);

    private static void EndCurrentLine() => StoryDirector.Instance.ScriptInterpreter.EndExecute();

    private static void NotBuilt(Action? goOn = null, [CallerMemberName] string operation = "")
    {
        LogUtil.Debug($"[StoryUIManager] {operation} shows nothing yet.");
        goOn?.Invoke();
    }
}
