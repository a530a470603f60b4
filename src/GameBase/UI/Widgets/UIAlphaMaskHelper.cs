using System.Numerics;

namespace Quorvel.UI;

/// <summary>Cuts the image beside it out with the alpha of another picture, whose borders keep their size however large the image is.</summary>
public sealed class UIAlphaMaskHelper : Component
{
    [Field] private Sprite? targetSprite;

    private Image? targetImage;
    private Vector2 maskedSize;

    /// <summary>Cuts with this picture from the end of the frame on.</summary>
    /// <param name="centerScale">Not kept: it follows from the image's size.</param>
    public void SetTargetSprite(Sprite sprite, Vector2 centerScale = default) => (targetSprite, maskedSize) = (sprite, Vector2.Zero);

    protected override void OnCreate() => targetImage = Get<Image>();

    protected override void OnLateUpdate()
    {
        if (targetImage is null || targetSprite is not { Size: { X: > 0, Y: > 0 } } || targetImage.Box.Size == maskedSize)
            return;
        maskedSize = targetImage.Box.Size;
        var material = targetImage.Material ??= new Material(Shaders.AlphaMask);
        material.SetTexture("_AlphaMask", targetSprite.Texture);

        var border = targetSprite.Border;
        var (across, down) = (new Slices(targetSprite.Size.X, border.X, border.Z, maskedSize.X), new Slices(targetSprite.Size.Y, border.Y, border.W, maskedSize.Y));
        material.SetVector("_AlphaMaskScale", new Vector4(across.MiddleScale, down.MiddleScale, across.Scale, down.Scale));
        material.SetVector("_AlphaMaskSlices", new Vector4(across.First, across.Last, down.First, down.Last));
        material.SetVector("_AlphaMaskScaledSlices", new Vector4(across.ScaledFirst, across.ScaledLast, down.ScaledFirst, down.ScaledLast));
    }

    /// <summary>Where the mask's borders end, as parts of its length, and what becomes of them over an image of another length.</summary>
    private readonly record struct Slices(float Length, float Before, float After, float ImageLength)
    {
        public float First => Before / Length;

        public float Last => 1 - After / Length;

        // An image that has only room for the borders, or not even that, keeps a pixel between them.
        public float MiddleScale => Math.Max(ImageLength - Before - After, 1) / Math.Max(Length - Before - After, 1);

        public float Scale => (Last - First) * (MiddleScale - 1) + 1;

        public float ScaledFirst => First / Scale;

        public float ScaledLast => 1 - (1 - Last) / Scale;
    }
}
