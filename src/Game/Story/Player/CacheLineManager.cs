/// <summary>Decides which changes of the shot wait for the next dialogue line: those that come closer.</summary>
public sealed class CacheLineManager
{
    public enum ModelZoomDirection { Default, Enlarge, Shrink }

    /// <summary>Half and low half are equally wide.</summary>
    public ModelZoomDirection GetZoomDirection(ModelZoom size)
    {
        var current = StoryDisplayManager.Instance.CamManager.CurrentCharacterModelZoom;
        if (IsHalf(size) && IsHalf(current))
            return ModelZoomDirection.Default;
        return current > size ? ModelZoomDirection.Enlarge
            : current < size ? ModelZoomDirection.Shrink
            : ModelZoomDirection.Default;

        static bool IsHalf(ModelZoom zoom) => zoom is ModelZoom.Half or ModelZoom.LowHalf;
    }

    /// <summary>The new shot is wider.</summary>
    public bool IsEnlarge(ModelZoom size) => GetZoomDirection(size) == ModelZoomDirection.Enlarge;
}
