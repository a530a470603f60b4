using Quorvel.Scene;

namespace Quorvel.Tutorial;

public static class TutorialUtility
{
    private static StoryUIManager? Display => StoryDisplayManager.Instance.UIManager;

    public static bool IsInStoryScene() => BaseOrvaneScene.CurrentSceneType == ESceneType.Story;

    /// <summary>Null while it isn't on the screen.</summary>
    public static SceneObject? GetHighLightObj(HighLightType type) => type switch
    {
        HighLightType.Inventory => Display?.HUDManager.StoryBottomMenu?.GetInventoryButton(),
        HighLightType.InventoryItem => GetInventoryItem(),
        HighLightType.IdeaBoard => Display?.HUDManager.StoryBottomMenu?.GetIdeaBoardButton(),
        HighLightType.IdeaBoardItem => GetIdeaBoardItem(),
        _ => null,
    };

    /// <summary>The step of that number is done, now or after a while.</summary>
    public static void ForceActionDone(int actionId, float waitTime)
    {
        if (waitTime > 0)
            Tweens.Call(waitTime, Finish);
        else
            Finish();

        void Finish() => TamberEventManager.Raise<GameTutorialEvent>(new ActionFinishGameTutorialEvent(actionId));
    }

    /// <summary>The tutorial that a condition is about.</summary>
    internal static TutorialID GetTutorialID(List<string> parameters)
    {
        if (parameters is not [var name, ..])
            return TutorialID.Test;
        if (Enum.TryParse(name, out TutorialID id))
            return id;
        LogUtil.Error("[Tutorial] {0} not a correct ID!", name);
        return TutorialID.Inventory1;
    }

    private static SceneObject? GetInventoryItem()
    {
        var view = Display?.UIInventoryView;
        view?.Init(shouldEndExecute: true, null, openFormStory: false);
        return view?.GetTutorialInventoryItem();
    }

    private static SceneObject? GetIdeaBoardItem()
    {
        // With no new clue the line ends at once: the board must not end the next one.
        if (Display?.UIIdeaBoard is not { } board || board.GetTutorialItem() is not { } clue)
            return null;
        board.Init(shouldEndExecute: true, UnlockWhenType.None, "", openFormStory: false);
        return clue;
    }
}
