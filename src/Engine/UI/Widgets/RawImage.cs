namespace Fablet.Engine;

/// <summary>A texture as it is, such as a camera's or a downloaded one.</summary>
public sealed class RawImage : Graphic
{
    private Texture? texture;
    private Rect part = new(0, 0, 1, 1);
    private Sprite? sprite;

    [Field("texture")]
    public Texture? Texture
    {
        get => texture;
        set
        {
            sprite = null;
            Change(ref texture, value);
        }
    }

    /// <summary>The part of the texture that shows, in shares from its bottom left.</summary>
    public Rect Part
    {
        get => part;
        set
        {
            sprite = null;
            Change(ref part, value);
        }
    }

    public void SetNativeSize()
    {
        if (texture is not null)
            Box.Size = new System.Numerics.Vector2(texture.Width * part.Width, texture.Height * part.Height);
    }

    internal override void Paint(Painter painter)
    {
        if (!texture.Alive())
            return;
        sprite ??= new Sprite(texture, new PixelArea(
            (int)(part.X * texture.Width), (int)((1 - part.Top) * texture.Height),
            (int)(part.Right * texture.Width), (int)((1 - part.Y) * texture.Height)));
        painter.Draw(sprite, Box.Area, Tint, Material);
    }
}
