namespace Quorvel;

/// <summary>Sounds of surprise boxes, at hand in every scene: <see cref="FXSource"/> plays what <see cref="ClipList"/> has at the place of a clip.</summary>
public sealed class GameSoundManager : Singleton<GameSoundManager>
{
    public enum Clips
    {
        UI_BlindBoxBoom,
        UI_BlindBoxCardOpen,
        UI_BlindBoxClose,
        UI_BlindBoxFall,
        UI_BlindBoxPriceTag,
        UI_BlindBoxVoucherOpen,
        UI_BlindBoxGiftDisplay,
    }

    [Field] public AudioSource? FXSource;

    /// <summary>Scores, as <see cref="AudioSource.Sound"/> names them.</summary>
    [Field] public List<string> ClipList = [];

    protected override void OnStart() => Object.KeepAcrossScenes();
}
