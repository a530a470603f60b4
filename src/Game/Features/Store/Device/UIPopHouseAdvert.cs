using Quorvel.Assets;
using Quorvel.Config.Remote;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Purchasing;

/// <summary>Fills the window with one of our own stories for a few seconds. It can be closed earlier, without what it would have brought.</summary>
public sealed class UIPopHouseAdvert : UIOrvaneAnimView
{
    private const float SecondsToSee = 5;

    [Field] private Image Cover = null!;
    [Field] private UITextLocalization StoryName = null!, Line = null!;

    /// <summary>Runs out while the advert is seen.</summary>
    [Field] private Image Progress = null!;

    /// <summary>What closing now means, and the way on when it was seen.</summary>
    [Field] private SceneObject Skip = null!, Done = null!;

    /// <summary>Promises the gift until the end has come.</summary>
    [Field] private SceneObject RewardNote = null!;

    private Action<bool>? ended;
    private float seen;
    private bool wasLocked;

    /// <param name="onEnd">Once, also when the scene ends: whether it was seen to its end.</param>
    /// <returns>False: there is nothing to show it with.</returns>
    internal static bool Show(bool isRewarded, Action onDisplayed, Action<bool> onEnd)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopHouseAdvert>(nameof(UIPopHouseAdvert)) is not { } view)
            return false;
        view.ended = onEnd;
        view.RewardNote.SetActive(isRewarded);
        view.Fill();
        // An advert lies over the whole game, its lock as well.
        view.wasLocked = FullScreenLock.IsLocked;
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        view.Open();
        onDisplayed();
        return true;
    }

    public override void Open() => OpenWith(Manager, overlap: true, pauses: false);

    public override void Close()
    {
        Tell();
        base.Close();
    }

    protected override void OnUpdate()
    {
        if (seen >= SecondsToSee)
            return;
        seen += Time.Delta;
        Progress.FillAmount = Math.Min(1, seen / SecondsToSee);
        if (seen < SecondsToSee)
            return;
        Skip.SetActive(false);
        Done.SetActive(true);
        RewardNote.SetActive(false);
        btnClose?.IsDefault = true;
    }

    protected override void OnDestroy()
    {
        Tell();
        base.OnDestroy();
    }

    private void Fill()
    {
        var stories = GameConfigManager.Instance.GetRecommendedStoryCodes();
        if (stories.Count == 0)
            return;
        // Nobody needs to be told of the story he is reading, nor of one that is offered as soon as this is over.
        var next = StoryDisplayManager.Instance.UIManager is { } reading && reading.Alive() ? reading.StoriesToOffer : [];
        var best = stories.GroupBy(story => (PlayerDataManager.Instance.HasReadStory(story), next.Contains(story))).MinBy(static group => group.Key)!.ToList();
        var code = best[Random.Shared.Next(best.Count)];
        Cover.Sprite = ResourcesWrapper.LoadStoryCard(code, fallbackDefault: true);
        StoryName.text = "FULLNAME_" + code;
        Line.text = "DESC_" + code;
    }

    private void Tell()
    {
        if (ended is not { } tell)
            return;
        ended = null;
        if (wasLocked)
            TamberEventManager.Raise(FullScreenLock.LockEvent);
        tell(seen >= SecondsToSee);
    }
}
