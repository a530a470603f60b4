/*
 * Supplies the fixed time, operations, protector and temporary folder that the outbox tests share.
 * The values depend on the arguments alone, so two calls with the same ones give equal content.
 */
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Outbox;

internal static class Sample
{
    public const string Server = "https://push.example/";

    /// <summary>
    /// The offset is not zero, so a codec that loses it can be caught.
    /// </summary>
    public static readonly DateTimeOffset Now = new(2026, 12, 23, 8, 0, 0, TimeSpan.FromHours(1));

    public static PushOutboxOperation Operation(
        string id, string installation = "i1", PushOutboxOperationKind kind = PushOutboxOperationKind.UpsertEndpoint, int steps = 1,
        string body = "{\"a\":1}") => new(
        id, installation, Server, kind, 1, Now, Now,
        Enumerable.Range(1, steps).Select(i => new PushOutboxStep($"step{i}", PushHttpMethod.Put, ["v1", "x"], body, $"{id}.step{i}")), false);

    /// <summary>
    /// The key id stays the same for each seed while both keys change, so seeds 1 and 9 give
    /// protectors that differ in nothing but their keys.
    /// </summary>
    public static AesCbcHmacPushOutboxProtector Protector(byte seed = 1) =>
        new("k1", [.. Enumerable.Repeat(seed, 32)], [.. Enumerable.Repeat((byte)(seed + 1), 32)]);
}

/// <summary>A folder that is gone with its test.</summary>
internal sealed class TemporaryFolder : IDisposable
{
    public string Path { get; } = Directory.CreateTempSubdirectory("fablet-push-").FullName;

    /// <summary>
    /// The store leaves its files behind, so the folder is not empty when it is deleted.
    /// </summary>
    public void Dispose() => Directory.Delete(Path, recursive: true);
}
