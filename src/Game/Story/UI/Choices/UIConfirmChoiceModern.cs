/// <summary>Asks whether a look is right.</summary>
public sealed class UIConfirmChoiceModern : UIConfirmChoice
{
    protected override void OnAnswer(bool isYes) => StoryUtility.TrackEventStoryChoice(lineGroupConfirm, isYes ? 0 : 1, payamount);
}
