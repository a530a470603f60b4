/// <summary>Where an advert with a reward was offered. Reported by name.</summary>
public enum ERewardedAdPosition
{
    ChapterDone,
    Events,
    Lobby,
    Recover,
}
