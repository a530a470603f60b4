using System.Numerics;

/// <summary>Covers the view of the characters' camera with their outlines, dark and half transparent.</summary>
public sealed class SilhouetteSprite : Component
{
    private const float SilhouetteAlpha = 180 / 255f;

    private SpriteRenderer? Shown => Get<SpriteRenderer>();

    /// <param name="orthographicSize">Half the height of the view.</param>
    public void UpdateSilhouette(RenderTexture renderTexture, float orthographicSize)
    {
        if (Shown is not { } renderer)
            return;
        if (renderer.Sprite?.Texture != renderTexture)
            renderer.Sprite = new Sprite(renderTexture);
        renderer.Color = Color.Black.WithAlpha(SilhouetteAlpha);
        renderer.Size = new Vector2(2 * orthographicSize * renderTexture.Width / renderTexture.Height, 2 * orthographicSize);
        renderer.Enabled = true;
    }

    public void CloseSilhouette()
    {
        if (Shown is not { } renderer)
            return;
        renderer.Sprite = null;
        renderer.Enabled = false;
    }
}
