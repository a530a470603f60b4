using Quorvel.Scene;
using Quorvel.UI;

/// <summary>
/// On a short notice, where it covers neither words nor buttons: right above the lobby's navigation, higher where a popup may have its button
/// there, on a story's page over the poster, and in a story at the upper edge.
/// </summary>
public sealed class UIStoryNotice : Component
{
    [Field] private float top = 36, topOnPage = 168, bottomOnPopup = 336;

    protected override void OnEnable()
    {
        var isOnPage = UITopBar.IsInStoryLauncher;
        if (isOnPage || BaseOrvaneScene.CurrentSceneType == ESceneType.Story)
            Place(edge: 1, isOnPage ? -topOnPage : -top);
        else if (BaseOrvaneScene.CurrentSceneType != ESceneType.Lobby || WindowManager.Instance?.HasPopup == true)
            Place(edge: 0, bottomOnPopup);
    }

    private void Place(float edge, float y)
    {
        var box = Object.Box;
        box.AnchorMin = box.AnchorMax = box.Pivot = new(0.5f, edge);
        box.AnchoredPosition = new(0, y);
    }
}
