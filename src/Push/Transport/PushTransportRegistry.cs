using System.Diagnostics.CodeAnalysis;

namespace Tamberly.Beaconry.Core;

/// <summary>Which factory makes the transports of a provider.</summary>
public interface IPushTransportRegistry
{
    /// <summary>In ordinal order.</summary>
    IReadOnlyList<PushProviderId> ProviderIds { get; }

    void Register(IPushTransportFactory factory);

    bool TryResolve(PushProviderId providerId, [NotNullWhen(true)] out IPushTransportFactory? factory);

    /// <exception cref="KeyNotFoundException">No factory serves that provider.</exception>
    IPushTransportFactory Resolve(PushProviderId providerId);
}

/// <summary>Any thread.</summary>
public sealed class PushTransportRegistry : IPushTransportRegistry
{
    private readonly Lock gate = new();
    private readonly SortedDictionary<string, IPushTransportFactory> factories = new(StringComparer.Ordinal);

    public PushTransportRegistry() { }

    public PushTransportRegistry(IEnumerable<IPushTransportFactory> factories)
    {
        ArgumentNullException.ThrowIfNull(factories);
        foreach (var factory in factories)
            Register(factory);
    }

    public IReadOnlyList<PushProviderId> ProviderIds
    {
        get
        {
            lock (gate)
                return factories.Keys.Select(id => new PushProviderId(id)).ToList().AsReadOnly();
        }
    }

    public void Register(IPushTransportFactory factory)
    {
        ArgumentNullException.ThrowIfNull(factory);
        var id = factory.Id;
        if (id.IsEmpty)
            throw new ArgumentException("Factory returned an empty provider ID.", nameof(factory));
        lock (gate)
            if (!factories.TryAdd(id.Value!, factory))
                throw new InvalidOperationException(
                    $"Duplicate push provider ID '{id}' from '{factory.GetType().FullName}'. "
                    + $"It is already registered by '{factories[id.Value!].GetType().FullName}'.");
    }

    public bool TryResolve(PushProviderId providerId, [NotNullWhen(true)] out IPushTransportFactory? factory)
    {
        factory = null;
        if (providerId.IsEmpty)
            return false;
        lock (gate)
            return factories.TryGetValue(providerId.Value!, out factory);
    }

    public IPushTransportFactory Resolve(PushProviderId providerId) => TryResolve(providerId, out var factory)
        ? factory
        : throw new KeyNotFoundException($"No push transport factory is registered for provider '{providerId}'.");
}
