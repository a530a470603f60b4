using Quorvel.Scene;
using Quorvel.UI;

/// <summary>On a short notice: in a story it stands at the upper edge, on a story's page over the poster, away from the words.</summary>
public sealed class UIStoryNotice : Component
{
    [Field] private float top = 36, topOnPage = 168;

    protected override void OnEnable()
    {
        var isOnPage = UITopBar.IsInStoryLauncher;
        if (!isOnPage && BaseOrvaneScene.CurrentSceneType != ESceneType.Story)
            return;
        var box = Object.Box;
        box.AnchorMin = box.AnchorMax = box.Pivot = new(0.5f, 1);
        box.AnchoredPosition = new(0, isOnPage ? -topOnPage : -top);
    }
}
