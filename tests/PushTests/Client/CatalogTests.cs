/*
 * Checks that a provider catalog turns an entry into a working factory, or fails with a message
 * that names what is wrong with it. Entries hold the factory's type name as text, so mistakes come
 * to light only when CreateRegistry loads the type.
 */
using Tamberly.Beaconry.Core;

namespace Fablet.PushTests.Client;

public class CatalogTests
{
    private const string Factory = "Tamberly.Beaconry.FirebaseOrvane.FirebaseOrvanePushTransportFactory";

    [Theory]
    [InlineData("fcm", Factory, null)]
    [InlineData("FCM", Factory, "Provider catalog does not contain selected provider 'fcm'.")]
    [InlineData("fcm", "Gone", "Provider catalog is stale: factory type 'Gone' cannot be loaded.")]
    [InlineData("fcm", "System.String", "Catalog factory type 'System.String' must be a concrete IPushTransportFactory with a public parameterless constructor.")]
    [InlineData("other", Factory, "Provider catalog is stale: entry ID 'other' does not match factory ID 'fcm'.")]
    public void AWrongEntryIsNamed(string provider, string factory, string? error)
    {
        var catalog = new PushProviderCatalog([new PushProviderCatalogEntry { ProviderId = provider, FactoryTypeName = factory }]);
        // The ID is put into lower case here while the entry keeps its spelling, so an entry "FCM"
        // isn't found for the selected 'fcm'.
        var selected = new PushProviderId(provider);
        if (error is null)
            Assert.Equal(selected, catalog.CreateRegistry(selected).Resolve(selected).Id);
        else
            Assert.Equal(error, Assert.Throws<PushProviderCatalogException>(() => catalog.CreateRegistry(selected)).Message);
    }

    /// <summary>
    /// Neither "a" nor "b" names a real type, so the duplicate has to be noticed before a factory
    /// is loaded.
    /// </summary>
    [Fact]
    public void AProviderStandsThereOnce() => Assert.Equal(
        "Provider catalog contains duplicate provider ID 'fcm'.",
        Assert.Throws<PushProviderCatalogException>(() => new PushProviderCatalog(
            [new PushProviderCatalogEntry("fcm", "a"), new PushProviderCatalogEntry("fcm", "b")]).CreateRegistry()).Message);
}
