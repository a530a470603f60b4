namespace Quorvel.Config.Remote;

/// <summary>Hides stories that the catalogue has and this player should not see. A hidden story stays so until <see cref="Clear"/>.</summary>
public sealed class StoryStackingResolver : SimpleSingleton<StoryStackingResolver>
{
    private readonly HashSet<string> unstackedCodes = [];

    public void Clear() => unstackedCodes.Clear();

    /// <param name="countryCode">Two capital letters, or "Unknown".</param>
    public void ResolveRegion(IReadOnlyCollection<StoryInfoModel>? stories, string countryCode)
    {
        foreach (var story in stories ?? [])
            if (story is { Stacking: true, Code: { } code }
                && (story.VisibleCountries is { Count: > 0 } visible && !visible.Contains(countryCode) || story.BanCountries?.Contains(countryCode) == true))
                unstackedCodes.Add(code);
    }

    /// <summary>Of a story that came out anew, players see the version that they began; new readers see the latest.</summary>
    /// <param name="storiesByCode">All of the catalogue.</param>
    public void ResolveIterationChains(StoryIterationChainsModel? iterationChains, IReadOnlyDictionary<string, StoryInfoModel>? storiesByCode)
    {
        if (iterationChains?.Chains is not { Count: > 0 } chains || storiesByCode is null || !Upstairs.Game.KnowsPlayer)
            return;
        foreach (var chain in chains)
        {
            var isFound = false;
            foreach (var code in chain ?? [])
                if (!storiesByCode.ContainsKey(code) || (!isFound && code == chain![^1]))
                    continue;
                else if (isFound)
                    unstackedCodes.Add(code);
                else if (Upstairs.Game.HasPlayed(code))
                    isFound = true;
                else
                    unstackedCodes.Add(code);
        }
    }

    public bool IsStacking(StoryInfoModel? story) => story is { Stacking: true } && !unstackedCodes.Contains(story.Code ?? "");
}
