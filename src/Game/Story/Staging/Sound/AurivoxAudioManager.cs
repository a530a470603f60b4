namespace Quorvel;

/// <summary>Music and sounds by name. Names that no bank knows are silent.</summary>
public sealed class AurivoxAudioManager : Singleton<AurivoxAudioManager>
{
    /// <summary>A sound of the interface.</summary>
    public void PostUISfxPlay(string audioName) { }

    public void LoadStoryBanks(string code, int chapterIndex) { }

    public void PostStoryBGMPlay(string code, int chapterIndex) { }

    public void PostStoryBGMStop(string code, int chapterIndex) { }

    public void StopAll() { }

    /// <summary>Each chapter has one piece of music; its state is the tune that plays, "None" for silence.</summary>
    public void ChangeStoryBGMState(string code, int chapterIndex, string stateName) { }

    /// <summary>A sound of a story.</summary>
    public void PostStorySFXPlay(string code, string audioName) { }

    public void PostStorySFXStop(string code, string audioName) { }
}
