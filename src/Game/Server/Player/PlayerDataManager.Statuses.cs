namespace Quorvel.UserData;

/// <summary>What the game remembers of the player in one number each.</summary>
public enum UserStatus
{
    Start,
    IsCalendarRecovered,
    CurrentYear,
    CurrentMonth,
    CurrentDay,
    SearchGameTutorial,
    FirstDiamondCostEvent,
    ResetAttribute,
    AdjustFinishChapter,
    End,
}

public sealed partial class PlayerDataManager
{
    /// <summary>0 when it was never set.</summary>
    public long GetStatus(UserStatus status) => playerModel?.EventModule.UserStatuses.GetValueOrDefault((int)status) ?? 0;

    public void SetStatus(UserStatus status, long value)
    {
        if (playerModel is null)
            return;
        playerModel.EventModule.UserStatuses[(int)status] = value;
        UpdateDirtyFlag();
    }
}
