/*
 * Holds camera sizes, positions, speeds and curves, along with tables that give the framing for a
 * shot, zoom type, accessory level or side. Lookups search their table from the front, so the
 * first matching entry wins over later duplicates. On a miss, the two lookups that depend on a
 * side return null, while those for zoom types and accessories return a framing built on the
 * common character size. Zoom framings can also be changed at run time, and later lookups then see
 * the change.
 */
using System.Numerics;

namespace Quorvel;

/// <summary>Framings of the scene and the character camera. Sizes are half heights in units.</summary>
public sealed class ZoomSettings : TuningAsset<ZoomSettings>
{
    /// <summary>
    /// Shared by the camera's initial size and both fallback framings. Tuning
    /// CharacterCameraOrthosize alone does not move those fallbacks.
    /// </summary>
    private const float CharacterSize = 9.6f;

    /// <summary>
    /// As a half height, 10.24 shows 20.48 units from top to bottom.
    /// </summary>
    [Field("sceneCameraOrthosize")] public float SceneCameraOrthosize = 10.24f;
    [Field("characterCameraOrthosize")] public float CharacterCameraOrthosize = CharacterSize;
    [Field("originalScenePosition")] public Vector3 OriginalScenePosition = new(0, 0, -500);
    [Field("originalCharacterPosition")] public Vector3 OriginalCharacterPosition = new(0, 0, -500);
    [Field("modelZoomDuration")] public float ModelZoomDuration = 0.3f;
    [Field("modelZoomCurve")] public Curve? ModelZoomCurve;

    /// <summary>The plain shots, for whoever tunes them: cameras only go by <see cref="ModelZoomData"/>.</summary>
    [Field] public float modelZoomFullRatio = 1, modelZoomHalfRatio = 0.5f, modelZoomCloseRatio = 0.33f;

    /// <summary>
    /// Full is listed only for the center, Half and Close only for the sides. With these entries,
    /// asking for Half at Center finds nothing and gives null.
    /// </summary>
    [Field] private ModelZoomData[] ModelZoomData =
    [
        new(ModelZoom.Full, CameraMoveDirection.Center, 1, 1, 0, 0),
        new(ModelZoom.Half, CameraMoveDirection.Left, 0.5f, 1, 0, 0),
        new(ModelZoom.Half, CameraMoveDirection.Right, 0.5f, 1, 0, 0),
        new(ModelZoom.Close, CameraMoveDirection.Left, 0.33f, 1, 0, 0),
        new(ModelZoom.Close, CameraMoveDirection.Right, 0.33f, 1, 0, 0),
    ];

    /// <summary>Units of camera size a second.</summary>
    [Field("charZoomSpeed")] public float CharZoomSpeed;

    [Field("charZoomCurve")] public Curve? CharZoomCurve;
    [Field] private List<ZoomScalingData> CharZoom = [];
    [Field] private List<AccessoryScalingData> AccessoryScalings = [];
    [Field("completeViewCharZoomSpeed")] public float CompleteViewCharZoomSpeed;
    [Field("completeViewCharZoomCurve")] public Curve? CompleteViewCharZoomCurve;

    /// <summary>
    /// No entry for Center, so that direction gives null unless the table is tuned otherwise.
    /// </summary>
    [Field] private CompleteViewCharZoomData[] CompleteViewCharZoom =
    [
        new(CameraMoveDirection.Left, 7.6f, 0, 1.5f),
        new(CameraMoveDirection.Right, 7.6f, 0, 1.5f),
    ];

    /// <summary>Units a second along a wide background.</summary>
    [Field("cameraMoveSpeed")] public float CameraMoveSpeed;

    [Field("afterCameraMoveDelay")] public float AfterCameraMoveDelay;
    [Field("computerSearchCharacterScaling")] public CharacterScalingData ComputerSearchCharacterScaling = new();
    [Field("wholeBodyChoose")] public WholeBodyChooseData WholeBodyChoose = new();
    [Field("tvCharacterScaling")] public CharacterScalingData TVCharacterScaling = new();

    /// <summary>Of the background in a broadcast; size 0 leaves it as it is.</summary>
    [Field("tvSceneScaling")] public CharacterScalingData TVSceneScaling = new();

    /// <summary>
    /// One shared object for each zoom type that has no entry. Its own type stays OutfitChoice
    /// whatever was asked for, and a caller that changes it changes the fallback for all of them.
    /// </summary>
    [Field] private ZoomScalingData defaultScaling = new(ZoomType.OutfitChoice, CharacterSize, 0, 0);

    /// <summary>Null when this shot isn't tuned for that side.</summary>
    public ModelZoomData? GetModelZoomData(ModelZoom type, CameraMoveDirection direction) =>
        Array.Find(ModelZoomData, data => data.Type == type && data.Direction == direction);

    public ZoomScalingData GetScalingData(ZoomType type) => CharZoom.Find(data => data.Type == type) ?? defaultScaling;

    /// <summary>
    /// The level must match exactly, including case. Each miss creates a new object, so changing
    /// that result affects no later lookup.
    /// </summary>
    public AccessoryScalingData GetAccessoryScalingData(string scaleLevel) =>
        AccessoryScalings.Find(data => data.ScaleLevel == scaleLevel) ?? new AccessoryScalingData("Default", CharacterSize, 0, 0);

    /// <summary>For tuning while the game runs; nothing is saved.</summary>
    public void SetScalingData(ZoomType type, float cameraSize, float offsetX, float offsetY)
    {
        // A missing type gets a new entry, a known one is changed in place, so whoever already
        // holds it sees the new numbers. Setting size 8 and then 7 for one type leaves a single
        // entry with 7. The default framing is not touched.
        if (CharZoom.Find(data => data.Type == type) is not { } known)
            CharZoom.Add(known = new ZoomScalingData { Type = type });
        (known.CameraSize, known.OffsetX, known.OffsetY) = (cameraSize, offsetX, offsetY);
    }

    public CompleteViewCharZoomData? GetCompleteViewCharZoomData(CameraMoveDirection direction) =>
        Array.Find(CompleteViewCharZoom, data => data.Direction == direction);
}
