using Quorvel;

/// <summary>A broadcast. Boxes stand on the side where their speaker is in the picture.</summary>
public sealed class StoryUIContextTV : StoryUIContextDialogue
{
    private UITV? tv;
    private IReadOnlyList<TVCharacter> characterList = [];

    protected override string ReportName => "TV";

    public override Tween OnEnter(LineComponent line) => Open(line, isInstant: false);

    public override void OnInstantEnter(LineComponent line) => Open(line, isInstant: true);

    public override Tween OnExit() => new Sequence().Append(base.OnExit()).Append(tv.Alive() ? tv.Close(isInstant: false) : null);

    public override void OnInstantExit()
    {
        base.OnInstantExit();
        if (tv.Alive())
            tv.Close(isInstant: true);
    }

    public override void DisplayDialogue(LineDialogue ld)
    {
        PlaceSpeaker(ld);
        base.DisplayDialogue(ld);
    }

    public override UIDialogBox? GetDialogBox(LineDialogue ld) => UIManager.GetTVDialogBox(ld) ?? base.GetDialogBox(ld);

    /// <summary>Another picture, with these people in it.</summary>
    public void ChangeChangeTVScene(string item, IReadOnlyList<TVCharacter> characters)
    {
        characterList = characters;
        if (tv.Alive())
            tv.ShowItem(item);
    }

    protected override UIMainChoiceBase? GetMainChoice(LineGroupChoice lgc)
    {
        if (lgc.PromptLine is { } prompt && !PlaceSpeaker(prompt))
            prompt.EnterPosition = DialoguePosition.Left;
        return base.GetMainChoice(lgc);
    }

    private Tween Open(LineComponent line, bool isInstant)
    {
        curDialogBoxIsOpen = false;
        if (line is not LineGroupTV broadcast)
            return new Sequence();
        characterList = broadcast.CharList;
        LoadTV(broadcast.Device);
        return tv?.Init(broadcast, isInstant) ?? new Sequence();
    }

    private void LoadTV(TVDevices device) => tv = UIManager.LoadThemed<UITV>("UI" + device, UIStoryScene.UIBottom);

    /// <summary>False for somebody who isn't in the picture.</summary>
    private bool PlaceSpeaker(LineDialogue ld)
    {
        if (ld.IsCenterDialogue)
            return true;
        if (characterList.FirstOrDefault(character => character.charName == ld.IDName) is not { } shown)
        {
            LogUtil.Error($"[TV] Character {ld.IDName} is not showing!");
            return false;
        }
        ld.EnterPosition = shown.charPosition switch
        {
            TVCharPosition.Left => DialoguePosition.Left,
            TVCharPosition.Right => DialoguePosition.Right,
            _ => DialoguePosition.Center,
        };
        return true;
    }
}
