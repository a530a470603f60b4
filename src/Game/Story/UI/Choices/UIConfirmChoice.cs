/// <summary>Asks whether a look or a name is right.</summary>
public abstract class UIConfirmChoice : UIMainChoiceBase
{
    /// <summary>The answer goes to the block, whose run it ends.</summary>
    public abstract void InitConfirmChoice(LineGroupConfirm group);
}
