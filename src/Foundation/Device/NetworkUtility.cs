public enum NetworkReachability
{
    NotReachable,

    /// <summary>A phone company's: what is loaded may cost the player money.</summary>
    ReachableViaCarrierDataNetwork,
    ReachableViaLocalAreaNetwork,
}

public static class NetworkUtility
{
    /// <summary>A server on this machine is reached without any network.</summary>
    public static NetworkReachability Reachability =>
        !IsConnectInternet() ? NetworkReachability.NotReachable
        : !Quorvel.GameServerAddress.IsOnThisMachine && Platform.Current.IsNetworkMobile ? NetworkReachability.ReachableViaCarrierDataNetwork
        : NetworkReachability.ReachableViaLocalAreaNetwork;

    /// <summary>What the game asks the internet for can be had.</summary>
    public static bool IsConnectInternet() => Quorvel.GameServerAddress.IsOnThisMachine || Platform.Current.HasNetwork;

    /// <summary>By cable or Wi-Fi, not through a phone company.</summary>
    public static bool IsConnectLocalNet() => Reachability == NetworkReachability.ReachableViaLocalAreaNetwork;
}
