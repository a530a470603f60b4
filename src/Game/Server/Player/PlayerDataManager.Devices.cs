using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// A player with several devices. At its login each device takes over what the others did, and keeps what it read later than they. A window
// that is left open goes on after another device has logged in, and doesn't know of that login: what is read in this window counts only
// where nobody else has read.
public sealed partial class PlayerDataManager
{
    /// <summary>Stories that were read last on this device, and that the server has only as they were before.</summary>
    private readonly HashSet<string> readHere = [];

    /// <summary>When this device logged in, in Unix milliseconds. All that is read until the next login counts as read at this time.</summary>
    internal long Session { get; set; }

    /// <summary>The document comes from the server: what only this device knows is added.</summary>
    private void KeepWhatIsNewHere(PlayerModel player, (StoryModule Stories, PaymentModule Payments, ProfileModule Profile, EventModule Events) here)
    {
        readHere.Clear();
        var stories = player.SimpleStoryModule;
        var known = new Dictionary<string, BriefStoryData>(stories.StoryBriefs);
        foreach (var (code, mine) in here.Stories.StoryBriefs)
            if (stories.StoryBriefs.GetValueOrDefault(code) is not { } theirs)
            {
                stories.StoryBriefs[code] = mine;
                readHere.Add(code);
            }
            else if (mine.LatestUpdateTime > theirs.LatestUpdateTime)
            {
                stories.StoryBriefs[code] = mine;
                KeepPaid(mine, theirs);
                readHere.Add(code);
            }
            else
                KeepPaid(theirs, mine);
        stories.VisitedStories = [.. stories.VisitedStories.Union(here.Stories.VisitedStories)];

        KeepBought(player.PaymentModule, here.Payments);
        Rounds.KeepBought(player.EventModule, here.Events);
        player.ProfileModule.OwnedAvatars = [.. player.ProfileModule.OwnedAvatars.Union(here.Profile.OwnedAvatars)];
        player.ProfileModule.OwnedAvatarFrames = [.. player.ProfileModule.OwnedAvatarFrames.Union(here.Profile.OwnedAvatarFrames)];

        // Uploads that wait since before the login are older than what the server has. Only the stories that were read here go there again.
        UserDataManager.Instance.ClearUploadingDataManifest(player.UserId);
        UserDataManager.Instance.ClearToUploadDataManifest(player.UserId);
        BeginSession(player, known);
    }

    /// <summary>No other device has played since: what the server lacks was read before the program ended, and goes there now.</summary>
    private void FindWhatIsNewHere(PlayerModel player, SimplePlayerModel remote)
    {
        readHere.Clear();
        var known = DecodeModule<StoryModule>(remote.SimpleStoryModule)?.StoryBriefs ?? [];
        foreach (var (code, brief) in player.SimpleStoryModule.StoryBriefs)
            if (brief.LatestUpdateTime > (known.GetValueOrDefault(code)?.LatestUpdateTime ?? 0))
                readHere.Add(code);
        BeginSession(player, known);
    }

    /// <summary>
    /// Where only this device has read on, its reading goes to the server as one of now: no other device may take it for an earlier one.
    /// </summary>
    /// <param name="known">The briefs that the server has.</param>
    private void BeginSession(PlayerModel player, Dictionary<string, BriefStoryData> known)
    {
        var briefs = player.SimpleStoryModule.StoryBriefs;
        var now = TimeUtil.MilliTimestamp;
        var latest = briefs.Values.Select(static brief => brief.LatestUpdateTime).DefaultIfEmpty().Max();
        // A clock that was ahead has dated readings into the future: later logins still come after them, and after each other.
        Session = now > latest ? now : latest + now % (365 * TimeUtil.MillisPerDay);
        foreach (var code in readHere)
            if (known.GetValueOrDefault(code) is not { } theirs || TimeOfLook(briefs[code]) > TimeOfLook(theirs))
                briefs[code].LatestUpdateTime = Session;
        UserDataManager.Instance.PushToUploadDataManifest(player.UserId, readHere);
    }

    /// <summary>
    /// Opening a story changes its records, too, and makes them later, but less so than a line that is read: a look makes the time odd, a line
    /// takes it to the next even number.
    /// </summary>
    private static long TimeOfLook(BriefStoryData brief) => brief.LatestUpdateTime | 1;

    private static void KeepBought(PaymentModule payments, PaymentModule mine)
    {
        foreach (var (code, pass) in mine.DayPasses)
            if (payments.DayPasses.GetValueOrDefault(code) is not { } known || EndOf(known) < EndOf(pass))
                payments.DayPasses[code] = pass;
        // Paid orders that the store has handed over: perhaps nobody else knows of them.
        foreach (var (id, order) in mine.UnhandledPayment)
            if (IsWaiting(order.Status))
                payments.UnhandledPayment.TryAdd(id, order);
        payments.DiamondCardExpireTimeV2 = Math.Max(payments.DiamondCardExpireTimeV2, mine.DiamondCardExpireTimeV2);

        static long EndOf(DayPassInfo pass) => pass.StartTime + pass.Duration;
    }

    /// <summary>Tickets and rewards of the reading that gives way.</summary>
    private static void KeepPaid(BriefStoryData brief, BriefStoryData other)
    {
        foreach (var (chapter, isPaid) in other.TicketCheckedStatus)
            if (isPaid)
                brief.TicketCheckedStatus.TryAdd(chapter, true);
        foreach (var (chapter, isBooked) in other.ChapterReadProgress ?? [])
            if (isBooked)
                (brief.ChapterReadProgress ??= [])[chapter] = true;
        if (other.CompletedChapterList is { Count: > 0 } completed)
            brief.CompletedChapterList = [.. (brief.CompletedChapterList ?? []).Union(completed)];
        brief.CompletedChapters = brief.CompletedChapterList?.Count ?? 0;
    }

    /// <summary>Answers and looks of the reading that gives way: they cost nothing again.</summary>
    private void KeepPaid(DetailStoryData detail, DetailStoryData other)
    {
        DocumentGaps.Fill(detail);
        DocumentGaps.Fill(other);
        foreach (var (index, theirs) in other.Chapters)
            if (detail.Chapters.GetValueOrDefault(index) is { } chapter)
            {
                // Without a letter a tag only says that the reading there has passed it.
                foreach (var (tag, option) in theirs.Options.Where(static known => known.Value.Options.Count > 0))
                    GetOrAdd(chapter.Options, tag, static label => new OptionData { Label = label }).Options.UnionWith(option.Options);
            }
            else
            {
                // The chapter is kept as one that is to begin anew.
                ClearReading(theirs);
                // Its answers were never given in the reading that holds.
                theirs.Attributes.Clear();
                foreach (var (tag, option) in theirs.Options)
                    if (option.Options.Count == 0)
                        theirs.Options.Remove(tag);
                theirs.Cleared = true;
                detail.Chapters[index] = theirs;
            }
        foreach (var (character, theirs) in other.ChosenClosets)
        {
            var wardrobe = GetOrAdd(detail.ChosenClosets, character, static name => new ChosenClosetData { Character = name });
            wardrobe.Hairs.UnionWith(theirs.Hairs);
            wardrobe.Outfits.UnionWith(theirs.Outfits);
            wardrobe.Accessories.UnionWith(theirs.Accessories);
        }
    }
}
