using Quorvel;

/// <summary>
/// Holds back what would come too early: a closer shot waits for the next dialogue line, an effect on a character for its entrance. The
/// interpreter makes one for each reading of a chapter.
/// </summary>
public sealed class CacheLineManager
{
    private readonly List<LineModelZoom> modelZooms = [];
    private readonly List<LineEffect> characterEffects = [];

    public enum ModelZoomDirection { Default, Enlarge, Shrink }

    /// <summary>As of the last <see cref="Refresh"/>: a closer shot waits for the end of the speaker's move.</summary>
    public bool HasPostAction { get; private set; }

    /// <summary>Likewise: a wider shot waits.</summary>
    public bool HasPreAction { get; private set; }

    private static StoryDisplayManager Display => StoryDisplayManager.Instance;

    public static ModelZoomDirection GetZoomDirection(ModelZoom size) => GetZoomDirection(size, Display.CamManager.CurrentCharacterModelZoom);

    /// <summary>Half and low half are equally wide.</summary>
    public static ModelZoomDirection GetZoomDirection(ModelZoom size, ModelZoom current)
    {
        if (IsHalf(size) && IsHalf(current))
            return ModelZoomDirection.Default;
        return current > size ? ModelZoomDirection.Enlarge
            : current < size ? ModelZoomDirection.Shrink
            : ModelZoomDirection.Default;

        static bool IsHalf(ModelZoom zoom) => zoom is ModelZoom.Half or ModelZoom.LowHalf;
    }

    /// <summary>The new shot is wider.</summary>
    public bool IsEnlarge(ModelZoom size) => GetZoomDirection(size) == ModelZoomDirection.Enlarge;

    public void AddCacheLine(LineModelZoom line) => modelZooms.Add(line);

    public void AddCacheLine(LineEffect line) => characterEffects.Add(line);

    public void ClearModelZooms() => modelZooms.Clear();

    /// <summary>Forgets all lines of the same type.</summary>
    public void Clear(Line line)
    {
        if (line is LineModelZoom)
            modelZooms.Clear();
        else if (line is LineEffect)
            characterEffects.Clear();
    }

    /// <summary>The effect is removed before its character has come on stage.</summary>
    public void ForgetEffect(string effectName) => characterEffects.RemoveAll(line => line.FixedEffectName == effectName);

    /// <summary>Only the newest shot counts, against the present one.</summary>
    public bool HasModelZoomInDirection(ModelZoomDirection direction) => modelZooms.Count > 0 && GetZoomDirection(modelZooms[^1].Size) == direction;

    /// <summary>A dialogue line begins.</summary>
    public void Refresh()
    {
        (HasPostAction, HasPreAction) = (HasModelZoomInDirection(ModelZoomDirection.Shrink), HasModelZoomInDirection(ModelZoomDirection.Enlarge));
        // The speaker is seen like that already. Later, on a television, the shot would come out of nowhere.
        if (!HasPostAction && !HasPreAction)
            ClearModelZooms();
    }

    /// <summary>Seconds.</summary>
    public float GetPostLineDuration() => HasPostAction ? ZoomSettings.Current.ModelZoomDuration : 0;

    /// <summary>The speaker stands: takes the shot that waits.</summary>
    public void DOPostLineAction()
    {
        if (!HasPostAction || modelZooms.Count == 0)
            return;
        var newest = modelZooms[^1];
        modelZooms.Clear();
        Display.CamManager.DoModelZoom(newest.Size, newest.ZoomType);
    }

    /// <summary>The character comes on stage.</summary>
    public void ShowCharacterEffect(string charName)
    {
        foreach (var line in characterEffects.FindAll(line => line.CharacterName == charName))
        {
            characterEffects.Remove(line);
            Display.EffectManager.PlayCharacterEffect(line);
        }
    }
}
