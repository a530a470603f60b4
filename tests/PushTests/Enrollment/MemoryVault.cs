using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Enrollment;

internal sealed class MemoryVault : IPushSecureVault
{
    private readonly Lock gate = new();

    public string? Text { get; set; }

    /// <summary>Runs before each exchange: another writer, or a failure.</summary>
    public Action? BeforeExchange { get; set; }

    public int Reads { get; private set; }

    public Task<string?> ReadAsync(CancellationToken cancellationToken)
    {
        Reads++;
        return Task.FromResult(Text);
    }

    public Task<bool> CompareExchangeAsync(string? expectedValue, string replacementValue, CancellationToken cancellationToken)
    {
        BeforeExchange?.Invoke();
        lock (gate)
        {
            if (Text != expectedValue)
                return Task.FromResult(false);
            Text = replacementValue;
            return Task.FromResult(true);
        }
    }
}
