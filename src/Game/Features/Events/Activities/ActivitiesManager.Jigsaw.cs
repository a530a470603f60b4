using Quorvel.UI;

namespace Quorvel.Activities;

/// <summary>A picture has a new part, or its gift was taken.</summary>
public sealed class PuzzleDataRefreshEvent : TamberGameEvent;

// Reading brings coins, coins buy the pieces of a picture.
public sealed partial class ActivitiesManager
{
    public EntityActivityPuzzle.Data? PuzzleEventConfig { get; private set; }

    /// <summary>Where coins fly to within a story. Set by the story's top bar.</summary>
    public SceneObject? storyJigsawCoinTransform { get; set; }

    public void RefreshPuzzleEventConfig() =>
        PuzzleEventConfig = FindRunning(Tables.ActivityPuzzle, static row => row.Enabled, static row => row.StartTime, static row => row.EndTime);

    public void CheckPuzzleEventState()
    {
        RefreshPuzzleEventConfig();
        if (PuzzleEventConfig is not { } row)
            Player.TryClosePuzzleActivity();
        else
        {
            if (Player.PuzzleEventId != row.ActivityID)
            {
                Player.PayOutPuzzleCoins();
                Player.StartNewPuzzleActivity(row);
            }
            Player.TakeBackPuzzleCoins();
        }
        TamberEventManager.Raise(new PuzzleOpenOrCloseEvent());
    }

    /// <summary>Before coins come. A first story may be read, and a purchase delivered, before the lobby has begun the round.</summary>
    public void EnterPuzzleRound()
    {
        RefreshPuzzleEventConfig();
        if (PuzzleEventConfig is { } row && Player.PuzzleEventId != row.ActivityID)
            CheckPuzzleEventState();
    }

    public bool IsPuzzleActive()
    {
        RefreshPuzzleEventConfig();
        return PuzzleEventConfig is not null;
    }

    /// <summary>Null while none runs.</summary>
    public string? GetCurPuzzleActivityID() => PuzzleEventConfig?.ActivityID;

    public int GetPuzzleEventLeftTime() => LeftTime(PuzzleEventConfig?.EndTime, () =>
    {
        Player.TryClosePuzzleActivity();
        RefreshPuzzleEventConfig();
    });

    /// <param name="index">Place in the shop, from 0.</param>
    public void BuyPuzzlePack(PayOrigin origin, int index)
    {
        RefreshPuzzleEventConfig();
        if (PuzzleEventConfig is not null && Tables.GetPuzzleShopProductID(index) is { } product)
            OrvaneIAPUtility.Instance.ProcessShopPackPayment(Tables.GetActivityPackageData(product), origin, []);
    }

    public void CheckJigsawRewardTask(EntityActivityTask.Data task, SceneObject? targetObject)
    {
        EnterPuzzleRound();
        if (PuzzleEventConfig?.TaskID.Contains(task.TaskID) != true)
            return;
        LogUtil.Debug("AddJigsawCoin");
        Player.SetPuzzleCoinData(task.Count, true, nameof(ItemSource.res_choice), false);
        ShowJigsawCoinFlyAnim(targetObject);
    }

    public void ShowJigsawCoinFlyAnim(SceneObject? start)
    {
        if (storyJigsawCoinTransform.Alive())
            Fly(start, storyJigsawCoinTransform, "JigsawPuzzleFlyObject", static () => TamberEventManager.Raise(new UpdateStatusCount(Item.JigsawCoin)));
        else
            LogUtil.Error("end null");
    }
}
