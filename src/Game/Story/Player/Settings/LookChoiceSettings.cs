namespace Quorvel;

/// <summary>Timings of the choices in which the reader dresses a character. Seconds.</summary>
public sealed class LookChoiceSettings : TuningAsset<LookChoiceSettings>
{
    [Field("characterFadeInDuration")] public float CharacterFadeInDuration;
    [Field("characterFadeOutDuration")] public float CharacterFadeOutDuration;
    [Field] public TweenMovementData MoveOutData = new();
    [Field] public TweenMovementData MoveInData = new();
    [Field("cameraZoomDelay")] public float CameraZoomDelay;

    /// <summary>The character smiles at the look that was taken.</summary>
    [Field("smileDelay")] public float SmileDelay;

    [Field("startWholeBodyChoiceEmotion")] public string StartWholeBodyChoiceEmotion = "";
}
