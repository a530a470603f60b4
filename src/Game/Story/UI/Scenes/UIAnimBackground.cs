/// <summary>Gives an animated background the time to come and to go.</summary>
public sealed class UIAnimBackground : StoryAnimBase
{
    /// <summary>Seconds.</summary>
    [Field] private float IN_TIME = 0.66f, OUT_TIME = 0.17f;

    public Tween Open(LineGroupAnim lga, bool isInstant) => new Sequence().AppendInterval(isInstant ? 0 : IN_TIME).OwnedBy(Object);

    /// <summary>Its object is switched off at the end.</summary>
    public Tween Close(bool isInstant) =>
        new Sequence().AppendInterval(isInstant ? 0 : OUT_TIME).AppendCallback(() => Object.SetActive(false)).OwnedBy(Object);

    // Lines are read over the background, which has nothing to show for them.

    public void DisplayDialogue(LineDialogue ld, bool isInstant) { }

    public void DisplayChoice(LineGroupChoice lgc) { }
}
