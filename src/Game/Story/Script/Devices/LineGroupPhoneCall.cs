/// <summary>"*AddPhoneCall" to "*RemovePhoneCall".</summary>
public sealed class LineGroupPhoneCall(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupPhoneCall;

    /// <summary>Of whoever is at the other end.</summary>
    public string Name { get; set; } = "";

    public PhoneCallType CallType { get; set; }

    /// <summary>What the call's clock begins with, in seconds.</summary>
    public float Time { get; set; }

    public PhoneCallShowType ShowType { get; set; }

    public string DisplayName { get; set; } = "";

    public string Avatar { get; set; } = "";

    public override void PrepareResource() => DisplayManager.InstantDisplayPhoneCall(this);

    public override bool BringsOnStage(LineDialogue speaker) => speaker.TalkingMode == CommandConstants.THINK;

    /// <summary>The view begins with the lines itself, when the reader has answered.</summary>
    protected override void Open(Action onOpen) => DisplayManager.DisplayPhoneCall(this);
}
