/// <summary>Asks for a character's gender.</summary>
public abstract class UIGenderChoiceModern : UIConfirmChoice
{
    /// <summary>The answer goes to the block, whose run it ends.</summary>
    public abstract void InitView(LineGroupGenderChoice group);
}
