namespace Quorvel.UI;

/// <summary>Looks now and then whether the lobby has an advert again.</summary>
internal sealed class AdvertWait
{
    private const float SecondsBetweenLooks = 0.5f;

    private float time;

    public bool IsWaiting { get; set; }

    /// <summary>Asked in every frame. True once, when one is there.</summary>
    public bool HasCome()
    {
        if (!IsWaiting || (time += Time.Delta) <= SecondsBetweenLooks)
            return false;
        time = 0;
        IsWaiting = !AdvertisementManager.IsShowLobbyAd();
        return !IsWaiting;
    }
}
