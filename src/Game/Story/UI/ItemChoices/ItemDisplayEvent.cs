using Quorvel;

/// <summary>Asks the stage's camera for things to film one, or to put it away.</summary>
public sealed class ItemDisplayEvent : TamberGameEvent
{
    public bool IsDisplayItem;

    /// <summary>The template of the thing.</summary>
    public SceneObject? ItemObj;

    /// <summary>Of the picture on the screen, in its pixels.</summary>
    public (int Width, int Height) Size;

    /// <summary>Set by the camera before the event returns: the film. Null while there is none.</summary>
    public Texture? Texture;
}
