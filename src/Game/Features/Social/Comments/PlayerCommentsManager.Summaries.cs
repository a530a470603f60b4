using System.Collections;
using Quorvel;
using Quorvel.UI;
using Server.Models.Response;

// How many comments and likes a story has.
public sealed partial class PlayerCommentsManager
{
    private readonly List<RpTopicCommentSummaryModel> TopicCommentSummaryList = [];
    private readonly Dictionary<string, List<SummaryCallback>> PendingTopicSummaryCallbacks = [];
    private readonly HashSet<string> QueuedTopicSummarySet = [], InFlightTopicSummarySet = [];

    private Routine? _queueTopicSummariesCoroutine;

    public RpTopicCommentSummaryModel? GetSummary(string topic) => TopicCommentSummaryList.Find(summary => summary.Topic == topic);

    public bool ContainsSummary(string topic) => GetSummary(topic) is not null;

    public void UpdateSummary(RpTopicCommentSummaryModel? summary)
    {
        if (string.IsNullOrEmpty(summary?.Topic))
            return;
        var place = TopicCommentSummaryList.FindIndex(known => known.Topic == summary.Topic);
        if (place < 0)
            TopicCommentSummaryList.Add(summary);
        else
            TopicCommentSummaryList[place] = summary;
    }

    public void UpdateSummaryReaction(string topic, ECommentReaction reaction)
    {
        if (GetSummary(topic) is { } summary)
            summary.IsLiked = reaction == ECommentReaction.Like;
    }

    /// <returns>Null when the topic is unknown.</returns>
    public RpTopicCommentSummaryModel? AddSummaryLike(string topic, int delta)
    {
        var summary = GetSummary(topic);
        if (summary is null)
            return null;
        summary.LikeAmount += delta;
        TamberEventManager.Raise(new TopicLikesEvent(topic));
        return summary;
    }

    /// <returns>Null when the topic is unknown.</returns>
    public RpTopicCommentSummaryModel? AddSummaryComment(string topic, int delta)
    {
        var summary = GetSummary(topic);
        if (summary is not null)
            summary.CommentAmount += delta;
        return summary;
    }

    /// <summary>All that is asked for in one frame goes to the server as one question. What is known is answered at once.</summary>
    public void RequestTopicSummary(string topic, Action<RpTopicCommentSummaryModel>? onSuccess, Action? onFailed)
    {
        if (string.IsNullOrEmpty(topic))
        {
            onFailed?.Invoke();
            return;
        }
        if (KnownSummary(topic) is { } summary)
        {
            onSuccess?.Invoke(summary);
            return;
        }
        if (!PendingTopicSummaryCallbacks.TryGetValue(topic, out var callbacks))
            PendingTopicSummaryCallbacks[topic] = callbacks = [];
        callbacks.Add(new SummaryCallback(onSuccess, onFailed));
        if (InFlightTopicSummarySet.Contains(topic))
            return;
        QueuedTopicSummarySet.Add(topic);
        _queueTopicSummariesCoroutine ??= RequestManager.Instance.StartRoutine(CoRequestQueuedTopicSummaries());
    }

    private RpTopicCommentSummaryModel? KnownSummary(string topic) => IsRequestAfterCD(SummaryKey(topic)) ? null : GetSummary(topic);

    private static string SummaryKey(string topic) => topic + "_Summary";

    private IEnumerator CoRequestQueuedTopicSummaries()
    {
        yield return Wait.NextFrame;
        _queueTopicSummariesCoroutine = null;
        var batch = new List<string>();
        foreach (var topic in QueuedTopicSummarySet.ToList())
            if (KnownSummary(topic) is { } summary)
                Dispatch(topic, summary);
            else
                batch.Add(topic);
        QueuedTopicSummarySet.Clear();
        if (batch.Count == 0)
            yield break;
        InFlightTopicSummarySet.UnionWith(batch);
        RequestManager.Instance.GetTopicCommentSummaries(batch, reply => Finish(batch, reply.Summaries ?? []), () => Finish(batch, []));
    }

    private void Finish(List<string> batch, List<RpTopicCommentSummaryModel> answers)
    {
        var byTopic = new Dictionary<string, RpTopicCommentSummaryModel>();
        foreach (var summary in answers)
            if (summary?.Topic is { Length: > 0 } topic)
            {
                UpdateSummary(summary);
                UpdateRequestCD(SummaryKey(topic));
                byTopic[topic] = summary;
            }
        foreach (var topic in batch)
        {
            InFlightTopicSummarySet.Remove(topic);
            Dispatch(topic, byTopic.GetValueOrDefault(topic));
        }
    }

    /// <summary>Everybody who waits hears it once.</summary>
    private void Dispatch(string topic, RpTopicCommentSummaryModel? summary)
    {
        if (!PendingTopicSummaryCallbacks.Remove(topic, out var callbacks))
            return;
        foreach (var (onSuccess, onFailed) in callbacks)
            if (summary is not null)
                onSuccess?.Invoke(summary);
            else
                onFailed?.Invoke();
    }

    private readonly record struct SummaryCallback(Action<RpTopicCommentSummaryModel>? OnSuccess, Action? OnFailed);
}
