/// <summary>Where a reader came into a story from. Reported by name.</summary>
public enum EnterStorySource
{
    newplayerchoose,
    lobby_main,
    lobby_poster,
    recommend_diff,
    recommend_similar,
    chapter_done,
    cheat_jump,
    free_day_pass,
    me_day_pass,
    page_me,
    page_bookvault,
    page_discover,
    page_library,
    page_search,
    loading,
    story_launcher,
    deeplink,
}
