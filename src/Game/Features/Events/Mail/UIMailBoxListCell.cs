namespace Quorvel.UI;

public sealed class UIMailBoxListCell : UIListCell
{
    [Field] public Button Button = null!;
    [Field] public Image Icon = null!;
    [Field] public SceneObject Gift = null!;

    /// <summary>The gift's tick.</summary>
    [Field] public SceneObject GiftTaken = null!;

    [Field] public UITextLocalization Title = null!;
    [Field] public UITextLocalization Content = null!;

    /// <summary>Shown until the mail is read.</summary>
    [Field] public SceneObject RedPoint = null!;

    [Field] public Button DeleteButton = null!;
}
