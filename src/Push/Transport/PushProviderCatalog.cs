/*
 * Turns a build's list of provider ids and factory type names into a PushTransportRegistry. Both
 * public CreateRegistry methods lead to the private one, which sorts the entries, checks the list
 * as a whole and only then has CreateFactory make the factories by reflection. The catalog keeps
 * nothing but its entries, so each call makes new factories and a new registry.
 */
using System.Diagnostics.CodeAnalysis;

namespace Tamberly.Beaconry.Core;

/// <summary>Which push providers a build has.</summary>
public sealed class PushProviderCatalog
{
    private readonly List<PushProviderCatalogEntry?> entries;

    /// <summary>
    /// Copies the sequence, so later changes to the caller's list don't count. Null entries are let
    /// in here and refused when a registry is made.
    /// </summary>
    public PushProviderCatalog(IEnumerable<PushProviderCatalogEntry?>? entries = null) => this.entries = [.. entries ?? []];

    public IReadOnlyList<PushProviderCatalogEntry?> Entries => entries.AsReadOnly();

    /// <summary>With a factory for every entry.</summary>
    /// <exception cref="PushProviderCatalogException">An entry is wrong.</exception>
    public PushTransportRegistry CreateRegistry() => CreateRegistry(null);

    /// <summary>With the factory of that one provider.</summary>
    /// <exception cref="PushProviderCatalogException">Its entry is wrong, or there is none.</exception>
    public PushTransportRegistry CreateRegistry(PushProviderId selectedProviderId) => selectedProviderId.IsEmpty
        ? throw new ArgumentException("Selected provider ID cannot be empty.", nameof(selectedProviderId))
        : CreateRegistry(selectedProviderId.Value);

    /// <summary>
    /// Null for selected means every entry.
    /// </summary>
    private PushTransportRegistry CreateRegistry(string? selected)
    {
        // Sorting makes the outcome independent of the order in which the list was written: the
        // same faulty entry is reported first, and factories are registered in the same order. A
        // null entry has a null key and comes first.
        var ordered = entries
            .OrderBy(entry => entry?.ProviderId, StringComparer.Ordinal)
            .ThenBy(entry => entry?.FactoryTypeName, StringComparer.Ordinal)
            .ToList();
        // This pass covers all entries even if one provider is selected: two entries for "fcm"
        // also stop a registry for "apns". It is a loop of its own so that no factory is created
        // from a list that fails it.
        var known = new HashSet<string?>(StringComparer.Ordinal);
        foreach (var entry in ordered)
        {
            if (entry is null)
                throw new PushProviderCatalogException("Provider catalog contains a null entry.");
            if (!known.Add(entry.ProviderId))
                throw new PushProviderCatalogException($"Provider catalog contains duplicate provider ID '{entry.ProviderId}'.");
        }
        var registry = new PushTransportRegistry();
        foreach (var entry in ordered)
            if (selected is null || entry!.ProviderId == selected)
                registry.Register(CreateFactory(entry!));
        // An empty catalog is an error just when a provider was selected; without a selection it
        // gives an empty registry.
        if (selected is not null && registry.ProviderIds.Count == 0)
            throw new PushProviderCatalogException($"Provider catalog does not contain selected provider '{selected}'.");
        return registry;
    }

    // The compiled game keeps all of this library, so that a name can be enough.
    [UnconditionalSuppressMessage("Trimming", "IL2057", Justification = "Nothing is cut away from the library.")]
    [UnconditionalSuppressMessage("Trimming", "IL2072", Justification = "Nothing is cut away from the library.")]
    private static IPushTransportFactory CreateFactory(PushProviderCatalogEntry entry)
    {
        var id = new PushProviderId(entry.ProviderId!);
        var name = entry.FactoryTypeName;
        // A name without an assembly is looked up only in this assembly and the core library, so a
        // factory elsewhere needs its assembly-qualified name. GetType gives null for a type it
        // can't find, which ends in the same exception as a blank name.
        var type = (string.IsNullOrWhiteSpace(name) ? null : Type.GetType(name))
            ?? throw new PushProviderCatalogException($"Provider catalog is stale: factory type '{name}' cannot be loaded.");
        // Checked before the type is instantiated, so that the message can say what is wrong with
        // it. Interfaces count as abstract, and GetConstructor finds public constructors only.
        if (!typeof(IPushTransportFactory).IsAssignableFrom(type) || type.IsAbstract || type.GetConstructor([]) is null)
            throw new PushProviderCatalogException(
                $"Catalog factory type '{name}' must be a concrete IPushTransportFactory with a public parameterless constructor.");
        IPushTransportFactory factory;
        try
        {
            factory = (IPushTransportFactory)Activator.CreateInstance(type)!;
        }
        catch (Exception exception)
        {
            // An exception from the factory's own constructor arrives wrapped in a
            // TargetInvocationException, so its cause lies two levels down in InnerException.
            throw new PushProviderCatalogException($"Failed to instantiate push factory '{name}'.", exception);
        }
        // Catches an entry whose type exists but serves another provider, such as "fcm" beside a
        // factory whose Id is "apns".
        return factory.Id == id
            ? factory
            : throw new PushProviderCatalogException(
                $"Provider catalog is stale: entry ID '{id}' does not match factory ID '{factory.Id}'.");
    }
}

public sealed class PushProviderCatalogEntry
{
    /// <summary>As written in the build's settings.</summary>
    public PushProviderCatalogEntry() { }

    /// <summary>
    /// Brings the id into the form of PushProviderId, so " FCM " is stored as "fcm"; an object
    /// initializer stores both texts as they are.
    /// </summary>
    public PushProviderCatalogEntry(string providerId, string factoryTypeName)
    {
        ProviderId = new PushProviderId(providerId).Value;
        if (string.IsNullOrWhiteSpace(factoryTypeName))
            throw new ArgumentException("Factory type name cannot be empty.", nameof(factoryTypeName));
        FactoryTypeName = factoryTypeName.Trim();
    }

    public string? ProviderId { get; init; }

    public string? FactoryTypeName { get; init; }
}

public sealed class PushProviderCatalogException(string message, Exception? innerException = null) : Exception(message, innerException);

/// <summary>Says of a transport's assembly which provider it serves, for the tools that write a catalog.</summary>
[AttributeUsage(AttributeTargets.Assembly, AllowMultiple = true)]
public sealed class PushProviderFactoryAttribute(string providerId, Type factoryType) : Attribute
{
    /// <summary>
    /// Value is null only in a default PushProviderId; the constructor either sets it or throws,
    /// which is why the null-forgiving mark holds.
    /// </summary>
    public string ProviderId { get; } = new PushProviderId(providerId).Value!;

    public Type FactoryType { get; } = factoryType ?? throw new ArgumentNullException(nameof(factoryType));
}
