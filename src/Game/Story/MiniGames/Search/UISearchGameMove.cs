using System.Collections;
using System.Numerics;
using Quorvel.Scene;

/// <summary>
/// Lets the reader come closer to the room of a search and look around in it, never beyond what the whole view shows. Stands on the room,
/// which gets the drags; whoever starts it calls <see cref="ScaleChange"/> in every frame.
/// </summary>
public sealed class UISearchGameMove : Component, IPointerBeginDrag, IPointerDrag, IPointerEndDrag, IPointerScroll
{
    /// <summary>Units of the world for a pixel of the reference screen, and for a notch of the wheel.</summary>
    private const float UnitsPerPixel = 0.01f, UnitsPerNotch = 0.6f;

    private const float ReferenceHeight = 1920;

    /// <summary>Less than this between two frames is standing still.</summary>
    private const float StillSquared = 1e-10f;

    private float _size, _min_Size;
    private Camera? _SceneCamera;

    /// <summary>Null while no finger is down.</summary>
    private Vector2? _touchPos1;

    private Rect _OrignalLimit;
    private bool _canDrag;

    /// <summary>The finger moves the view: the thing on which it lets go wasn't meant.</summary>
    public bool IsDragging { get; private set; }

    /// <summary>Begins when the camera has come to rest.</summary>
    public void Init()
    {
        if (StoryScene.SceneCamera is not { } camera)
            return;
        (_SceneCamera, _size, _min_Size, _canDrag) = (camera, camera.Size, camera.Size / 2, false);
        StartRoutine(WaitForRest(camera));
    }

    /// <summary>Follows the finger.</summary>
    public void ScaleChange()
    {
        if (!_canDrag || !_SceneCamera.Alive())
            return;
        if (!Input.IsPointerDown)
        {
            _touchPos1 = null;
            return;
        }
        if (_touchPos1 is { } last)
        {
            var way = (last - Input.PointerPosition) * UnitsPerPixel * ReferenceHeight / Screen.Height;
            _SceneCamera.Object.Position += new Vector3(way, 0);
            LimitCheck(_SceneCamera);
        }
        _touchPos1 = Input.PointerPosition;
    }

    void IPointerBeginDrag.OnBeginDrag(PointerEvent pointer) => IsDragging = _canDrag;

    // Without this handler there would be no drag at all.
    void IPointerDrag.OnDrag(PointerEvent pointer) { }

    void IPointerEndDrag.OnEndDrag(PointerEvent pointer) => (_touchPos1, IsDragging) = (null, false);

    void IPointerScroll.OnScroll(PointerEvent pointer)
    {
        if (!_canDrag || pointer.Wheel == 0 || !_SceneCamera.Alive())
            return;
        _SceneCamera.Size = Math.Clamp(_SceneCamera.Size - pointer.Wheel * UnitsPerNotch, _min_Size, _size);
        LimitCheck(_SceneCamera);
    }

    private IEnumerator WaitForRest(Camera camera)
    {
        Vector3 last;
        do
        {
            last = camera.Object.Position;
            yield return Wait.NextFrame;
            if (!camera.Alive())
                yield break;
        }
        while (Vector3.DistanceSquared(last, camera.Object.Position) >= StillSquared);
        _OrignalLimit = camera.View;
        _canDrag = true;
    }

    private void LimitCheck(Camera camera)
    {
        var half = camera.Size * new Vector2((float)camera.PixelWidth / camera.PixelHeight, 1);
        var room = Vector2.Max(Vector2.Zero, _OrignalLimit.Size / 2 - half);
        var place = camera.Object.Position;
        var kept = Vector2.Clamp(new Vector2(place.X, place.Y), _OrignalLimit.Center - room, _OrignalLimit.Center + room);
        camera.Object.Position = new Vector3(kept, place.Z);
    }
}
