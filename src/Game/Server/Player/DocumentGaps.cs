namespace Quorvel.UserData;

/// <summary>
/// Completes what a server or an older version left out of a document: modules, maps, and entries without a record. Who works with
/// documents needs to look out for none of these.
/// </summary>
internal static class DocumentGaps
{
    public static void Fill(PlayerModel player)
    {
        player.AssetModule ??= new();
        player.SocialModule ??= new();
        player.LifecycleModule ??= new();
        player.InvitationModule ??= new();
        player.RegisterAppVersion ??= new();
        Fill(player.ProfileModule ??= new() { Pairing = EPairing.Empty });
        Fill(player.TaskModule ??= new());
        Fill(player.EventModule ??= new());
        Fill(player.PaymentModule ??= new());
        Fill(player.SimpleStoryModule ??= new());
    }

    public static void Fill(DetailStoryData story)
    {
        Fill(ref story.Chapters);
        Fill(ref story.ChosenClosets);
        Fill(ref story.StoryItems);
        Fill(ref story.CustomNames);
        Fill(ref story.GenderChoices);
        foreach (var (index, chapter) in story.Chapters)
        {
            // Documents of old versions can have another number in the record than the one that leads to it.
            chapter.Index = index;
            // Some versions kept the mark in place of the count.
            if (chapter.Line != 0)
                (chapter.LettersMark, chapter.Line) = (chapter.LettersMark ?? chapter.Line, 0);
            Fill(ref chapter.Options);
            Fill(ref chapter.Attributes);
            Fill(ref chapter.CurClosets);
            Fill(ref chapter.HistoryAsset);
            chapter.AcquiredItems ??= [];
            foreach (var option in chapter.Options.Values)
                (option.Options, option.CurOption) = (option.Options ?? [], option.CurOption ?? []);
        }
        foreach (var wardrobe in story.ChosenClosets.Values)
            (wardrobe.Hairs, wardrobe.Outfits, wardrobe.Accessories) = (wardrobe.Hairs ?? [], wardrobe.Outfits ?? [], wardrobe.Accessories ?? []);
    }

    private static void Fill(ProfileModule profile)
    {
        profile.OwnedAvatars ??= [];
        profile.OwnedAvatarFrames ??= [];
    }

    private static void Fill(TaskModule tasks)
    {
        Fill(ref tasks.DailyTasks);
        Fill(ref tasks.OtherTasks);
        Fill(ref tasks.WeeklyTasks);
        Fill(ref tasks.VipTasks);
    }

    private static void Fill(EventModule events)
    {
        Fill(ref events.CalendarEvents);
        events.Tutors ??= [];
        events.UserStatuses ??= [];
        events.QuestionnaireBonuses ??= [];
        events.OnlineRewardData ??= new();
        events.ReadingLicenseEvent ??= new();
        events.PiggyBankEvent ??= new();
        events.SpecialLoginDaysRewardEvent ??= new();
        events.LimitPackEvent ??= new();
        events.JigsawEvent ??= new();
        events.JigsawEvent.JigsawPuzzleFakeMail?.RemoveAll(static mail => mail is null);
        events.LimitedProgressPackEvent ??= new();
        events.SecretBoxEvent ??= new();
        Fill(ref events.JigsawEvent.Jigsaws);
        if (events.EarlierRounds is { } rounds)
            Fill(rounds);
    }

    private static void Fill(EarlierRounds rounds)
    {
        Fill(ref rounds.ReadingLicenses);
        Fill(ref rounds.PiggyBanks);
        Fill(ref rounds.SpecialLoginDays);
        Fill(ref rounds.LimitPacks);
        Fill(ref rounds.Jigsaws);
        Fill(ref rounds.LimitedProgressPacks);
        Fill(ref rounds.SecretBoxes);
        Fill(ref rounds.Days);
        Fill(ref rounds.PuzzleCoins);
        foreach (var round in rounds.Jigsaws)
            Fill(ref round.Jigsaws);
        foreach (var day in rounds.Days)
        {
            Fill(day.Tasks ??= new());
            day.WeeklyReadChapterStoryCodes ??= [];
        }
    }

    private static void Fill(PaymentModule payments)
    {
        Fill(ref payments.UnhandledPayment);
        Fill(ref payments.DayPasses);
        payments.StorePayTimes ??= [];
        payments.DayPassStorySelectedTimes ??= [];
    }

    private static void Fill(StoryModule stories)
    {
        (stories.VisitedStories ??= []).RemoveAll(static code => code is null);
        stories.WeeklyReadChapterStoryCodes ??= [];
        Fill(ref stories.StoryBriefs);
        foreach (var brief in stories.StoryBriefs.Values)
        {
            brief.ChapterLineCounts ??= [];
            brief.TicketCheckedStatus ??= [];
            brief.LettersMarks ??= [];
            // The same versions kept the mark among the counts, too, under the chapter's negative number.
            foreach (var (chapter, mark) in brief.ChapterLineCounts.Where(static count => count.Key < 0))
            {
                brief.LettersMarks[-chapter] = mark;
                brief.ChapterLineCounts.Remove(chapter);
            }
        }
    }

    private static void Fill<T>(ref List<T> list) where T : class => (list ??= []).RemoveAll(static record => record is null);

    private static void Fill<TKey, TRecord>(ref Dictionary<TKey, TRecord> map) where TKey : notnull where TRecord : class
    {
        foreach (var (key, record) in map ??= [])
            if (record is null)
                map.Remove(key);
    }
}
