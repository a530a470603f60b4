using Quorvel;
using Quorvel.UI;

/// <summary>Shows short tips one after the other and drops one that waits or shows already.</summary>
public sealed class UITipCache : SimpleSingleton<UITipCache>
{
    private readonly List<CommonTipCache> waiting = [];
    private UIPopCommonTip? view;
    private CommonTipCache? showing;

    public bool IsShowingTips => showing is not null;

    /// <param name="asItIs">The text itself, not a text id.</param>
    public void AddTipsDict(string tipContent, bool asItIs = false)
    {
        // What fails with the session has nothing else to tell.
        if (Upstairs.Game.IsSessionLost)
            return;
        var tip = new CommonTipCache(tipContent, asItIs);
        if (!waiting.Contains(tip) && !IsShow(tip))
            waiting.Add(tip);
        RefreshTipCache();
    }

    public void RefreshTipCache()
    {
        if (IsShowingTips || waiting.Count == 0)
            return;
        var tip = showing = waiting[0];
        if (OpenCommonTipView(tip.Content, tip.AsItIs))
            waiting.RemoveAt(0);
        else
            // Without its template the tip keeps its place: the next one tries again.
            showing = null;
    }

    public bool IsShow(CommonTipCache cache) => showing == cache;

    /// <summary>At once, whatever waits or shows.</summary>
    public bool OpenCommonTipView(string tip, bool asItIs)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopCommonTip>("UIPopCommonTip") is not { } loaded)
            return false;
        view = loaded;
        loaded.SetText(tip, asItIs);
        loaded.Open();
        return true;
    }

    /// <summary>Tips call this when they have gone.</summary>
    public void CloseTip()
    {
        showing = null;
        RefreshTipCache();
    }

    /// <summary>The tip on screen is gone without a word.</summary>
    internal void Release() => (view, showing) = (null, null);

    /// <summary>What it says no longer holds.</summary>
    public void TakeBack(string tipContent)
    {
        waiting.RemoveAll(tip => tip.Content == tipContent);
        if (showing?.Content == tipContent)
            CloseCurrentTip();
    }

    public void CloseCurrentTip()
    {
        var current = view;
        view = null;
        if (current.Alive())
            current.Close();
    }

    /// <param name="Content">A text id, or the text itself if <paramref name="AsItIs"/>.</param>
    public sealed record CommonTipCache(string Content, bool AsItIs);
}
