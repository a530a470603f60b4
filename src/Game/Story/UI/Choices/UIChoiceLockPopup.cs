/// <summary>Says which attribute an option waits for.</summary>
public sealed class UIChoiceLockPopup : StoryAnimBase
{
    [Field] private Label tmpText = null!;

    public void Init(string attributeName) => tmpText.Text += " " + attributeName;

    public override void Open() => Object.SetActive(true);
}
