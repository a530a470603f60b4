using Quorvel.Config.Remote;

namespace Quorvel.UserData;

// Which kind of couple the player likes to read about, learned from the stories they finish.
public sealed partial class PlayerDataManager
{
    private static readonly EPairing[] ResolvedPairings = [EPairing.FF, EPairing.MF, EPairing.MM];

    public EPairing Pairing => playerModel?.ProfileModule.Pairing ?? EPairing.Undefined;

    public static bool IsResolvedPairing(EPairing pairing) => ResolvedPairings.Contains(pairing);

    /// <summary>Also stories that are no longer on offer.</summary>
    public static StoryInfoModel? FindStoryForPairing(string code) =>
        GameConfigManager.Instance.GetStoryDataList()?.FirstOrDefault(story => story?.Code == code);

    /// <returns>False when nothing changed.</returns>
    public bool SetPairing(EPairing next, string reason)
    {
        if (playerModel?.ProfileModule is not { } profile || profile.Pairing == next)
            return false;
        var previous = profile.Pairing;
        profile.Pairing = next;
        RequestManager.Instance.UpdateCommonPairing(next);
        UpdateDirtyFlag();
        Save();
        AnalyticsUtility.UpdatePairingProperty();
        AnalyticsUtility.PairingChanged(previous, next, reason);
        return true;
    }

    /// <summary>After a login.</summary>
    public void InitializeOrMigratePairing()
    {
        if (Pairing == EPairing.Undefined)
            RecalculatePairing("LegacyMigration");
        RequestManager.Instance.UpdateCommonPairing(Pairing);
    }

    /// <summary>The pairing of most completed stories; of several with as many, the first in their fixed order.</summary>
    public void RecalculatePairing(string reason)
    {
        var completed = Briefs.Where(entry => FindStoryForPairing(entry.Key) is { } story && HasCompletedStory(story, entry.Value))
            .ToLookup(entry => FindStoryForPairing(entry.Key)!.Pairing);
        var best = ResolvedPairings.MaxBy(pairing => completed[pairing].Count());
        SetPairing(completed[best].Any() ? best : EPairing.Empty, reason);
    }
}
