namespace Quorvel.UI;

/// <summary>The names of the two kinds of notifications. They are pale while there are no notifications at all, since their switches rest then.</summary>
public sealed class UISettingStoryNotifi : Component
{
    private const float Pale = 0.45f;

    [Field] private Label _ChapterUpdates = null!;
    [Field] private Label _EventNotify = null!;

    public void Show(bool isOn)
    {
        foreach (var name in (Label[])[_ChapterUpdates, _EventNotify])
            name.Color = name.Color.WithAlpha(isOn ? 1 : Pale);
    }
}
