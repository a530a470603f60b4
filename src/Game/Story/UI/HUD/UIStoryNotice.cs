using Quorvel.Scene;
using Quorvel.UI;

/// <summary>
/// On a short notice, where it covers neither words nor buttons: right above the lobby's navigation, at the foot of a popup, and higher over one
/// that has its buttons there. In a story, on its page and on a loading screen it stands below what lies along the upper edge.
/// </summary>
public sealed class UIStoryNotice : Component
{
    private const float ScreenHeight = 1920;

    [Field] private float top = 172, bottomAtFoot = 104, bottomOnPopup = 336;

    protected override void OnEnable()
    {
        var popup = WindowManager.Instance?.Popup;
        if (popup is not null && popup.Get<UIPopStoryLauncher>() is null)
            Place(edge: 0, IsFree(popup, bottomAtFoot) ? bottomAtFoot : bottomOnPopup);
        else if (popup is not null || BaseOrvaneScene.CurrentSceneType != ESceneType.Lobby)
            // What lies along a story's upper edge grows with the height of the screen.
            Place(edge: 1, -top * Math.Max(1, (Object.Parent?.Box.Height ?? 0) / ScreenHeight));
    }

    /// <summary>Buttons that reach so far up are the ground of a popup, which a tap closes.</summary>
    private bool IsFree(SceneObject popup, float bottom)
    {
        var (screen, foot) = (popup.Box.Area, popup.Box.Area.Y + bottom);
        return !popup.GetAllInChildren<Button>().Exists(button => button.Object.Box.AreaIn(popup.Box) is var place
            && place.Height < screen.Height / 2 && place.Y < foot + Object.Box.Height && place.Top > foot);
    }

    private void Place(float edge, float y)
    {
        var box = Object.Box;
        box.AnchorMin = box.AnchorMax = box.Pivot = new(0.5f, edge);
        box.AnchoredPosition = new(0, y);
    }
}
