namespace Quorvel.Spine;

/// <summary>
/// A figure of named slots, each of which shows one of several pictures. The slots are the objects below, in the world or in the interface;
/// the pictures lie in a folder for each skin, below <see cref="attachments"/>.
/// </summary>
public sealed class SpineSkeleton : Component
{
    /// <summary>The folder of the skins.</summary>
    [Field] private string attachments = "";

    /// <summary>Empty: none yet.</summary>
    [Field("skin")] public string Skin { get; set; } = "";

    private Color color = Color.White;

    /// <summary>Of the whole figure.</summary>
    public Color Color
    {
        get => color;
        set
        {
            if (color == value)
                return;
            color = value;
            foreach (var part in Object.GetAllInChildren<Renderer>(includeInactive: true))
                part.Color = value;
            foreach (var part in Object.GetAllInChildren<Graphic>(includeInactive: true))
                part.Color = value;
        }
    }

    public bool HasSlot(string slotName) => Object.FindDeep(slotName) is not null;

    /// <summary>The picture that the skin has for a slot; null when it has none.</summary>
    public Sprite? GetAttachment(string attachmentName)
    {
        var path = $"{attachments}/{Skin}/{attachmentName}";
        return ResourcesAsset.Has<Sprite>(path) ? ResourcesAsset.Load<Sprite>(path) : null;
    }

    /// <param name="attachment">Null: the slot shows nothing.</param>
    public void SetAttachment(string slotName, Sprite? attachment)
    {
        if (Object.FindDeep(slotName) is not { } slot)
            return;
        if (slot.Get<SpriteRenderer>() is { } renderer)
            (renderer.Sprite, renderer.Enabled) = (attachment, attachment is not null);
        else if (slot.Get<Image>() is { } image)
            (image.Sprite, image.Enabled) = (attachment, attachment is not null);
    }
}
