/// <summary>What an advert is watched for.</summary>
public enum ERewardedAdType
{
    Lobby,
    Chapter,
    Recover,
}
