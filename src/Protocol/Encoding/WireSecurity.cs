using MessagePack;

namespace Server.Models;

/// <summary>
/// Bounds what a malicious sender can cost: the depth of a document, and the time for a map whose keys are chosen to
/// land in one bucket. Text keys are safe by the runtime's own tables; numbers are scattered by a factor that no
/// sender knows.
/// </summary>
internal sealed class WireSecurity : MessagePackSecurity
{
    public WireSecurity() : base(UntrustedData)
    {
    }

    private WireSecurity(WireSecurity other) : base(other)
    {
    }

    protected override MessagePackSecurity Clone() => new WireSecurity(this);

    protected override IEqualityComparer<T> GetHashCollisionResistantEqualityComparer<T>() =>
        typeof(T) == typeof(int) ? (IEqualityComparer<T>)(object)ScatteredNumbers.Instance : EqualityComparer<T>.Default;

    private sealed class ScatteredNumbers : IEqualityComparer<int>
    {
        public static readonly ScatteredNumbers Instance = new();

        private readonly ulong factor = (ulong)Random.Shared.NextInt64() | 1;

        public bool Equals(int x, int y) => x == y;

        public int GetHashCode(int number) => (int)((uint)number * factor >> 32);
    }
}
