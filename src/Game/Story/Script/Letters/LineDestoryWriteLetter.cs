/// <summary>"*DestoryWriteLetter": the letter that the main character wrote is put away.</summary>
public sealed class LineDestoryWriteLetter : TracelessLine
{
    public override LineType Type => LineType.LetterDestory;

    public override void Execute()
    {
        DisplayManager.UIManager.DestoryLetter();
        EndExecute();
    }

    public override void FastComplete() => WriteLetterManager.Instance.ClearCacheLetter();

    public override string ToString() => "*" + CommandConstants.DESTORY_WRITE_LETTER;
}
