namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>A message as the messaging service delivers it.</summary>
public sealed record DeliveredMessage(
    string? MessageId, string? Title, string? Body, IReadOnlyDictionary<string, string>? Data, bool NotificationOpened);

/// <summary>What brings messages from outside to this device. Events may come on any thread.</summary>
public interface IMessagingService
{
    /// <summary>False: a token is made only when somebody asks for one.</summary>
    bool TokenRegistrationOnInitEnabled { get; set; }

    event Action<string>? TokenReceived;

    /// <summary>What came while nobody listened comes when somebody does.</summary>
    event Action<DeliveredMessage>? MessageReceived;

    Task<string> GetTokenAsync();

    Task DeleteTokenAsync();
}

public static class MessagingService
{
    /// <summary>Null: nothing brings messages here. Set at the start of the program.</summary>
    public static IMessagingService? Current { get; set; }
}
