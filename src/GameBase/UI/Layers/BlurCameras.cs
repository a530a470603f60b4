/// <summary>The cameras whose pictures are blurred, and the glass that shows them.</summary>
public sealed class BlurCameras : Component
{
    [Field] public List<Camera> BlurCameraArr = [];
    [Field] public List<MeshRenderer> Renderers = [];
}
