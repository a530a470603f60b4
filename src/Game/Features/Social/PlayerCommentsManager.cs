using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Server.Models.Response;

/// <summary>What players say of stories: likes and counts, remembered for five minutes, and the stories that this player likes.</summary>
public sealed class PlayerCommentsManager : SimpleSingleton<PlayerCommentsManager>
{
    private const int CooldownSeconds = 300;

    private readonly Dictionary<string, RpTopicCommentSummaryModel> summaries = [];
    private readonly Dictionary<string, long> cooldowns = [];
    private readonly Dictionary<string, List<(Action<RpTopicCommentSummaryModel> OnSuccess, Action? OnFailed)>> waiting = [];
    private List<string> favorites = [];

    /// <summary>The stories that the player likes.</summary>
    public IReadOnlyList<string> MyFavoriteTopic => [.. favorites.Where(static topic => !GameConfigManager.Instance.IsStoryBan(topic))];

    public int GetMyCommentNotDisplayCount() => 0;

    public void SetMyFavoriteTopic(IEnumerable<string>? topics) => favorites = [.. topics ?? []];

    public void AddMyFavoriteTopic(string topic)
    {
        if (!favorites.Contains(topic))
            favorites.Add(topic);
    }

    public void RemoveMyFavoriteTopic(string topic) => favorites.Remove(topic);

    /// <summary>Whether the server may be asked again.</summary>
    public bool IsRequestAfterCD(string key) => cooldowns.GetValueOrDefault(key) <= TimeUtil.MilliTimestamp;

    public void UpdateRequestCD(string key) => cooldowns[key] = TimeUtil.MilliTimestamp + CooldownSeconds * 1000;

    public RpTopicCommentSummaryModel? GetSummary(string topic) => summaries.GetValueOrDefault(topic);

    /// <summary>All that is asked for in one frame goes to the server as one question.</summary>
    public void RequestTopicSummary(string topic, Action<RpTopicCommentSummaryModel> onSuccess, Action? onFailed)
    {
        if (topic.Length == 0)
            onFailed?.Invoke();
        else if (GetSummary(topic) is { } known && !IsRequestAfterCD(topic))
            onSuccess(known);
        else
        {
            if (waiting.Count == 0)
                MainThread.Post(AskServer);
            if (!waiting.TryGetValue(topic, out var callbacks))
                waiting[topic] = callbacks = [];
            callbacks.Add((onSuccess, onFailed));
        }
    }

    public void UpdateSummaryReaction(string topic, ECommentReaction reaction)
    {
        if (GetSummary(topic) is { } summary)
            summary.IsLiked = reaction == ECommentReaction.Like;
    }

    public void AddSummaryLike(string topic, int value)
    {
        if (GetSummary(topic) is { } summary)
            summary.LikeAmount += value;
    }

    private void AskServer()
    {
        var asked = new Dictionary<string, List<(Action<RpTopicCommentSummaryModel> OnSuccess, Action? OnFailed)>>(waiting);
        waiting.Clear();
        RequestManager.Instance.GetTopicCommentSummaries([.. asked.Keys],
            reply =>
            {
                foreach (var summary in reply.Summaries ?? [])
                    if (summary?.Topic is { } topic)
                    {
                        summaries[topic] = summary;
                        UpdateRequestCD(topic);
                    }
                foreach (var (topic, callbacks) in asked)
                    foreach (var (onSuccess, onFailed) in callbacks)
                        if (GetSummary(topic) is { } summary)
                            onSuccess(summary);
                        else
                            onFailed?.Invoke();
            },
            () =>
            {
                foreach (var callbacks in asked.Values)
                    foreach (var (_, onFailed) in callbacks)
                        onFailed?.Invoke();
            });
    }
}
