using Quorvel.Scene;

/// <summary>On a short notice: in a story it stands at the upper edge, away from the words.</summary>
public sealed class UIStoryNotice : Component
{
    [Field] private float top = 36;

    protected override void OnEnable()
    {
        if (BaseOrvaneScene.CurrentSceneType != ESceneType.Story)
            return;
        var box = Object.Box;
        box.AnchorMin = box.AnchorMax = box.Pivot = new(0.5f, 1);
        box.AnchoredPosition = new(0, -top);
    }
}
