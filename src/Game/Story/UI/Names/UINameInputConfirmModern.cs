/// <summary>Asks whether a name is right.</summary>
public class UINameInputConfirmModern : UIConfirmChoice
{
    protected override void Record(bool isYes) => lineGroupConfirm.Answer(isYes);
}
