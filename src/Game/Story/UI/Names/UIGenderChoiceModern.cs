/// <summary>Asks for a character's gender: the first answer stands for a woman, the second for a man.</summary>
public sealed class UIGenderChoiceModern : UINameInputConfirmModern
{
    private LineGroupGenderChoice _GroupGenderChoose = null!;

    /// <summary>The answer goes to the block, whose run it ends.</summary>
    public void InitView(LineGroupGenderChoice group)
    {
        _GroupGenderChoose = group;
        Ask(group);
    }

    protected override void ConfirmYesCallBack() => Record(isFirst: true);

    protected override void ConfirmNoCallBack() => Record(isFirst: false);

    private void Record(bool isFirst)
    {
        _GroupGenderChoose.Answer(isFirst);
        StoryUtility.TrackEventStoryChoice(_GroupGenderChoose);
    }
}
