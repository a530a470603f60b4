/// <summary>The views of a chapter that is played without a screen.</summary>
public sealed class TextStoryUI : StoryUIManager
{
    /// <summary>
    /// Looked up at each use. The display must be found from here, since it holds the transcript
    /// that these views write to.
    /// </summary>
    private TextStoryDisplay Display => Get<TextStoryDisplay>()!;

    /// <summary>
    /// The entry carries this method's name, because the compiler fills in the caller of Write.
    /// Without a continuation it is recorded even after the reader has left.
    /// </summary>
    public override void DisplayAddAttributeMessage(LineAttribute line) => Display.Write(line);

    public override void DisplaySubAttributeMessage(LineAttribute line) => Display.Write(line);

    public override void DisplayCommonPopup(LinePopup line) => Display.Write(line);

    public override void DisplayAchievementPopup(LinePopup line) => Display.Write(line);

    public override void RemoveAllPopup() => Display.Write();

    public override void DisplayComputerSearchView(LineSearchView line) => Display.Write(line, line.EndExecute);

    public override void DisplayTitleMessageText(LineSearchText line) => Display.Write(line, line.EndExecute);

    /// <summary>
    /// There is no line to end here, so the interpreter itself is told to go on.
    /// </summary>
    public override void RemoveAllSearchText() => Display.Write("", Interpreter.EndExecute);

    public override void DisplayItemChoiceAction(LineItemDisplay line) => Display.Write(line, line.EndExecute);

    /// <summary>
    /// With shouldEndExecute false there is no continuation: the entry is written regardless of
    /// LeaveAfter, and whoever opened the view carries the story on.
    /// </summary>
    public override void DisplayInventoryView(bool shouldEndExecute, bool openFormStory, string? itemName) =>
        Display.Write(itemName ?? "", shouldEndExecute ? Interpreter.EndExecute : null);

    /// <summary>
    /// A missing condition leaves only the type in the entry, since Write trims the blank after it.
    /// </summary>
    public override void DisplayIdeaBoard(bool shouldEndExecute, UnlockWhenType unlockWhenType, string? conditionParam, bool openFormStory) =>
        Display.Write($"{unlockWhenType} {conditionParam}", shouldEndExecute ? Interpreter.EndExecute : null);

    public override void OpenPosterView(LineOpenPoster line) => Display.Write(line, line.EndExecute);

    public override void AddLetterLine(LineFullLine line) => Display.Write(line, line.EndExecute);

    public override void InstantAddLetterLine(string text) => Display.Write(text);

    /// <summary>
    /// Records nothing and does not look at LeaveAfter.
    /// </summary>
    public override void EndWriteLetter(Action onFinish) => onFinish();
}
