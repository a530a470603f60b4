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
        HighLightType.InventoryItem => Display?.OpenedInventory is { } view ? Of(view, static view => view.Init(shouldEndExecute: true, null, openFormStory: false)).GetTutorialInventoryItem() : null,
        HighLightType.IdeaBoard => Display?.HUDManager.StoryBottomMenu?.GetIdeaBoardButton(),
        HighLightType.IdeaBoardItem => Display?.OpenedIdeaBoard is { } board ? Of(board, static board => board.Init(shouldEndExecute: true, UnlockWhenType.None, "", openFormStory: false)).GetTutorialItem() : null,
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

    private static T Of<T>(T view, Action<T> prepare)
    {
        prepare(view);
        return view;
    }
}
