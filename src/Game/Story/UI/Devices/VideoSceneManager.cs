/// <summary>The two half scenes of a video call. There is one at a time.</summary>
public abstract class VideoSceneManager : Component
{
    public static VideoSceneManager? _instance { get; protected set; }

    /// <summary>Seconds before the box of a line opens.</summary>
    [Field] public float _DialogStartDelay;

    public abstract void Init(LineGroupVideoCall group);

    public void Destory()
    {
        _instance = null;
        Object.Destroy();
    }
}
