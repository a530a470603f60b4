/// <summary>For experiments: with another sprite put over it, the picture shows nothing.</summary>
public sealed class ImageTest : Component
{
    private Sprite? overrideSprite;

    [Field("overrideSprite")]
    public Sprite? OverrideSprite
    {
        get => overrideSprite;
        set
        {
            overrideSprite = value;
            if (Get<Image>() is { } image)
                image.Enabled = value is null;
        }
    }
}
