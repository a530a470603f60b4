using Quorvel;
using Quorvel.Tutorial;

/// <summary>Explains one step with a text. Passes when the reader has had it, or the story has no bottom menu.</summary>
public abstract class LineTutorial(string keyPrefix) : TracelessLine
{
    public string LineContent => Localization.Text(keyPrefix);

    public string Key_ID => Localization.Key(keyPrefix);

    protected string Command { get; private set; } = "";

    /// <summary>Null for a step that no tutorial explains.</summary>
    protected abstract TutorialID? Tutorial { get; }

    /// <summary>The reader has it now.</summary>
    protected bool IsDue => Tutorial is { } tutorial && Director.StoryConfig is { ShowBottomMenu: true } && !TutorialManager.IsTutorialFinished(tutorial);

    /// <summary>The tutorial ends the line.</summary>
    public override void Execute()
    {
        if (!IsDue)
        {
            EndExecute();
            return;
        }
        TutorialManager.Instance.Touch();
        TutorialParam.Set(LineContent.Trim(), Command, "");
        TamberEventManager.Raise(new StartGameTutorialEvent(Tutorial!.Value));
    }

    public override string ToString() => $"*{Command}: {LineContent}{ANTLRUtility.KeyIDMark(Key_ID)}";

    public override string ToString(string keyID) => $"*{Command}: {Key_ID}";

    protected void Read(string command, string text)
    {
        Command = command;
        Localization.Add(keyPrefix, text.Trim());
    }
}
