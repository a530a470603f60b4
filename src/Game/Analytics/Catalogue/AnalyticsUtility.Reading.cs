/*
 * Reports reading: progress through chapters, choices, tags, intimacy, names typed in, reading
 * time and resets. Methods add their fields to Common and pass them to Send. Most put the story in
 * str3, the chapter in int3 and the reading language in str7, but StoryChoice needs str7 for its
 * resources and moves the language to str8. StoryTag is sent as a StoryChoice event with "MC" as
 * the character and zero costs. StoryChoice also changes state: after its event it clears the
 * player's two diamond cost counters and updates the last choice in the profile.
 */
using static Quorvel.Analytics.EField;

namespace Quorvel.Analytics;

// What readers do in their stories.
public static partial class AnalyticsUtility
{
    /// <summary>
    /// The language is looked up for this very chapter, because a story may support the player's
    /// language in some chapters only.
    /// </summary>
    public static void StoryChapterProgress(string storyName, string intimacyRank, int chapterID, int readTimes, int scriptVersion) =>
        Send(EEvent.StoryChapterProgress, new(Common)
        {
            { str3, storyName },
            { str6, intimacyRank },
            { int3, chapterID },
            { int5, scriptVersion },
            { int6, readTimes },
            { str7, ReadingLanguage(storyName, chapterID) },
        });

    /// <summary>
    /// Has the fields of StoryChapterProgress plus int4, which is true only when the chapter number
    /// equals the total: 12 of 12 gives true, 11 of 12 false.
    /// </summary>
    public static void StoryChapterDone(string storyName, string intimacyRank, int chapterID, int totalChapterCount, int readTimes, int scriptVersion) =>
        Send(EEvent.StoryChapterDone, new(Common)
        {
            { str3, storyName },
            { str6, intimacyRank },
            { int3, chapterID },
            { int4, chapterID == totalChapterCount },
            { int5, scriptVersion },
            { int6, readTimes },
            { str7, ReadingLanguage(storyName, chapterID) },
        });

    /// <summary>
    /// completedChapterIndex is used only to find the reading language; it isn't sent as a field of
    /// its own.
    /// </summary>
    public static void StoryDone(string storyName, bool isFirst, int bookChapterCount, int completedChapterIndex) => Send(EEvent.StoryDone, new(Common)
    {
        { str3, storyName },
        { int0, isFirst },
        { int1, bookChapterCount },
        { str7, ReadingLanguage(storyName, completedChapterIndex) },
    });

    /// <param name="optionID">From 1.</param>
    /// <param name="payMoney">What the player spent in the store for this choice.</param>
    /// <param name="resources">What a choice of looks puts on, as "hair:bob".</param>
    public static void StoryChoice(string character, string face, string hair, string storyName, string choiceName, string outfit,
        IReadOnlyList<string> accessoryNames, int optionID, int chapterID, double payMoney, int totalCost, int scriptVersion, string? resources)
    {
        // The event must be built before the counters are cleared below, since int1 and int2 read
        // them from the player. They hold the paid and free diamonds spent, while totalCost comes
        // from the caller.
        Send(EEvent.StoryChoice, new(Common)
        {
            { str0, character },
            { str1, face },
            { str2, hair },
            { str3, storyName },
            { str4, choiceName },
            { str5, outfit },
            { str6, GetAccessoriesString(accessoryNames) },
            { str7, resources, !string.IsNullOrEmpty(resources) },
            { int0, optionID },
            { int1, Player._CostPayDiamond },
            { int2, Player._CostFreeDiamond },
            { int3, chapterID },
            { int4, totalCost },
            { int5, scriptVersion },
            { double0, payMoney },
            { str8, ReadingLanguage(storyName, chapterID) },
        });
        // Starts the count afresh for the next choice. If 10 paid and 5 free diamonds were
        // counted, this event carries 10 and 5; without the reset the next one would include them
        // again.
        Player._CostPayDiamond = Player._CostFreeDiamond = 0;
        // Keeps the profile's last choice in step with the event just sent.
        UpdateLastChoiceProperty(choiceName);
    }

    /// <summary>How the main character looked at a place that the writer has named.</summary>
    public static void StoryTag(string tag, string storyName, int chapterID, string face, string hair, string outfit, IReadOnlyList<string> accessoryNames, int scriptVersion) =>
        Send(EEvent.StoryChoice, new(Common)
        {
            { str0, "MC" },
            { str1, face },
            { str2, hair },
            { str3, storyName },
            { str4, tag },
            { str5, outfit },
            { str6, GetAccessoriesString(accessoryNames) },
            { int1, 0 },
            { int2, 0 },
            { int3, chapterID },
            { int5, scriptVersion },
            { str7, ReadingLanguage(storyName, chapterID) },
        });

    /// <summary>
    /// Has an event of its own, unlike StoryTag, and carries nothing about looks or costs.
    /// </summary>
    public static void StoryScriptTag(string storyCode, string tagName, int chapterId, int scriptVersion) => Send(EEvent.StoryScriptTag, new(Common)
    {
        { str3, storyCode },
        { str4, tagName },
        { int3, chapterId },
        { int5, scriptVersion },
        { str7, ReadingLanguage(storyCode, chapterId) },
    });

    /// <summary>
    /// The story may be null. It then stays null in str3, and the language lookup falls back to the
    /// default language.
    /// </summary>
    public static void Intimacy(string character, string? storyName, string type, int point, int chapterID) => Send(EEvent.Intimacy, new(Common)
    {
        { str0, character },
        { str3, storyName },
        { str6, type },
        { int0, point },
        { int3, chapterID },
        { str7, ReadingLanguage(storyName, chapterID) },
    });

    /// <summary>
    /// An empty story name is sent as "Default", but the lookup gets the name as it came, so that
    /// it sees the empty text and picks the default language.
    /// </summary>
    public static void StartStoryChoice(string storyName, string choiceName, int chapterIndex) => Send(EEvent.StartStoryChoice, new(Common)
    {
        { str3, EmptyIsDefault(storyName) },
        { str4, choiceName },
        { int3, chapterIndex },
        { str7, ReadingLanguage(storyName, chapterIndex) },
    });

    /// <summary>
    /// Differs from InputNameConfirm only in the event's name; the fields come from InputName, so
    /// both carry the same slots.
    /// </summary>
    public static void InputNameStart(string firstName, string lastName, string storyName, int chapterIndex) =>
        InputName(EEvent.InputNameStart, firstName, lastName, storyName, chapterIndex);

    public static void InputNameConfirm(string firstName, string lastName, string storyName, int chapterIndex) =>
        InputName(EEvent.InputNameConfirm, firstName, lastName, storyName, chapterIndex);

    /// <param name="time">Seconds.</param>
    public static void ChapterFinishTime(string storyName, int time, int chapterIndex) => Send(EEvent.ChapterFinishTime, new(Common)
    {
        { str0, EmptyIsDefault(storyName) },
        { int0, time },
        { int3, chapterIndex },
        { str7, ReadingLanguage(storyName, chapterIndex) },
    });

    /// <param name="time">Seconds.</param>
    /// <param name="date">As the number 20250131.</param>
    public static void DayReadTime(int time, int date) => Send(EEvent.DayReadTime, new(Common)
    {
        { int0, time },
        { int1, date },
    });

    /// <summary>
    /// Both the reset count and the current chapter are read from the player at the moment of the
    /// call, so calling this before or after the actual reset can change what is reported. Without
    /// a brief for the story, chapter 1 is used for the language.
    /// </summary>
    public static void ResetBook(string storyCode) => Send(EEvent.ResetBook, new(Common)
    {
        { str3, storyCode },
        { int6, Player.GetResetTimes(storyCode) },
        { str7, ReadingLanguage(storyCode, CurrentChapter(storyCode, otherwise: 1)) },
    });

    /// <summary>
    /// The chapter comes from the caller, so unlike ResetBook this doesn't depend on the player's
    /// current chapter.
    /// </summary>
    public static void ResetChapter(string storyCode, int indexChapter) => Send(EEvent.ResetChapter, new(Common)
    {
        { str3, storyCode },
        { int3, indexChapter },
        { str7, ReadingLanguage(storyCode, indexChapter) },
    });

    /// <summary>
    /// Empty names are sent as "Default", while null would stay null. No reading language is added
    /// here.
    /// </summary>
    private static void InputName(EEvent name, string firstName, string lastName, string storyName, int chapterIndex) => Send(name, new(Common)
    {
        { str0, EmptyIsDefault(firstName) },
        { str1, EmptyIsDefault(lastName) },
        { str3, EmptyIsDefault(storyName) },
        { int3, chapterIndex },
    });
}
