namespace Quorvel.UI;

/// <summary>The choice as a plain sheet. Its button comes with the first tap on a taste.</summary>
public sealed class UIPopRecommendedChoose : TasteChoice
{
    [Field] private Animator BtnAnim = null!;

    public override void SetContinueInteractable(bool value) => BtnAnim.SetBool("IsIn", value);
}
