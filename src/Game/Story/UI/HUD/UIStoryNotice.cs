using Quorvel.Scene;
using Quorvel.UI;

/// <summary>
/// On a short notice, where it covers neither words nor buttons: right above the lobby's navigation, higher where a popup may have its button
/// there, over the picture of a story's page or of a loading screen, and in a story at the upper edge.
/// </summary>
public sealed class UIStoryNotice : Component
{
    [Field] private float top = 36, topOnPicture = 168, bottomOnPopup = 336;

    protected override void OnEnable()
    {
        if (UITopBar.IsInStoryLauncher || BaseOrvaneScene.CurrentSceneType is not (ESceneType.Lobby or ESceneType.Story))
            Place(edge: 1, -topOnPicture);
        else if (BaseOrvaneScene.CurrentSceneType == ESceneType.Story)
            Place(edge: 1, -top);
        else if (WindowManager.Instance?.HasPopup == true)
            Place(edge: 0, bottomOnPopup);
    }

    private void Place(float edge, float y)
    {
        var box = Object.Box;
        box.AnchorMin = box.AnchorMax = box.Pivot = new(0.5f, edge);
        box.AnchoredPosition = new(0, y);
    }
}
