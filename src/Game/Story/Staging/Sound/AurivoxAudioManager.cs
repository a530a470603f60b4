namespace Quorvel;

/// <summary>Music and sounds by name. Names that no bank knows are silent.</summary>
public sealed class AurivoxAudioManager : Singleton<AurivoxAudioManager>
{
    /// <summary>A sound of the interface.</summary>
    public void PostUISfxPlay(string audioName) { }
}
