namespace Server.Models.Data;

/// <summary>Who a player is to one sign-in provider.</summary>
[WireUnion(0, typeof(DeviceData))]
[WireUnion(1, typeof(FacebookData))]
[WireUnion(2, typeof(GoogleData))]
[WireUnion(3, typeof(AppleData))]
[WireUnion(4, typeof(EmailData))]
public interface ISocialData;
