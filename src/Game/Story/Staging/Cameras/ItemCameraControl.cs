using Quorvel.CoreUtil;

namespace Quorvel;

/// <summary>Films one moving thing at a time for the views that show it. Off while there is none.</summary>
public sealed class ItemCameraControl : Component
{
    /// <summary>The object that the things stand in.</summary>
    [Field] private SceneObject itemParent = null!;

    private SceneObject? item;

    private Camera Camera => Get<Camera>()!;

    protected override void OnEnable()
    {
        Remove();
        this.Listen<ItemDisplayEvent>(OnItemDisplay);
    }

    protected override void OnDisable() => Remove();

    private void OnItemDisplay(ItemDisplayEvent display)
    {
        Remove();
        if (!display.IsDisplayItem || display.ItemObj is null)
            return;
        // Things move softly: half of the points are enough.
        var film = new RenderTexture(display.Size.Width / 2, display.Size.Height / 2);
        item = display.ItemObj.Instantiate(itemParent);
        item.SetLayerRecursively(LayerMaskUtil.LayerItem);
        // A pixel of the thing is a pixel of the interface.
        Camera.Size = display.Size.Height / 2f / Sprite.PixelsPerUnit;
        Camera.Target = film;
        Camera.Enabled = true;
        display.Texture = film;
    }

    private void Remove()
    {
        Camera.Enabled = false;
        Camera.Target = null;
        item?.Destroy();
        item = null;
    }
}
