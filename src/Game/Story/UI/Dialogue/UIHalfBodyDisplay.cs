/// <summary>A speaker cut off at the waist, before a picture of the mood. Templates can hold one already; it stays as they draw it.</summary>
public sealed class UIHalfBodyDisplay : Component
{
    public const string EMOTION_PATH = "UI/Sprites/EmotionBG";

    [Field] public Image? emotionBG;
    [Field] public SceneObject? character;

    public void SetEmotion(string emotion) { }
}
