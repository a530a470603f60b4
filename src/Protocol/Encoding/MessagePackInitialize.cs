using MessagePack;

namespace Server.Models;

/// <summary>Makes the protocol's encoding the default of the whole process. Any thread, any number of times.</summary>
public static class MessagePackInitialize
{
    /// <summary>The deepest document nests 13 levels; more can only be damage or malice.</summary>
    private const int MaxDepth = 64;

    private static int initialized;

    public static MessagePackSerializerOptions Options { get; } = new MessagePackSerializerOptions(GeneratedResolver.Instance)
        .WithSecurity(new WireSecurity().WithMaximumObjectGraphDepth(MaxDepth));

    /// <param name="log">Hears of the set-up, which happens once.</param>
    public static void Initialize(Action<string>? log = null)
    {
        MessagePackSerializer.DefaultOptions = Options;
        if (Interlocked.Exchange(ref initialized, 1) == 0)
            log?.Invoke("MessagePack Resolver Initialize with AOT!");
    }
}
