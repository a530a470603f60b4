using System.Text.Json;
using System.Text.Json.Serialization;
using Tamberly.Beaconry.Core;

namespace Quorvel.Beaconry;

/// <summary>What this build knows of push: two files that lie beside the content, there before anything is loaded.</summary>
internal sealed record PushBuildSettings(PushBuildProfile Profile, PushProviderCatalog Catalog)
{
    /// <exception cref="IOException">A file is missing.</exception>
    /// <exception cref="JsonException">A file is damaged.</exception>
    public static PushBuildSettings Load()
    {
        var profile = JsonSerializer.Deserialize(Read("TalewispProfile"), PushSettingsFormat.Default.PushBuildProfile);
        var entries = JsonSerializer.Deserialize(Read("PushProviderCatalog"), PushSettingsFormat.Default.ListPushProviderCatalogEntry);
        return profile is null || entries is null
            ? throw new InvalidOperationException("The push settings are empty.")
            : new PushBuildSettings(profile, new PushProviderCatalog(entries));

        static byte[] Read(string name) => File.ReadAllBytes(Path.Combine(Storage.PackagedFolder, name + ".json"));
    }
}

[JsonSerializable(typeof(PushBuildProfile))]
[JsonSerializable(typeof(List<PushProviderCatalogEntry>))]
[JsonSourceGenerationOptions(UseStringEnumConverter = true)]
internal sealed partial class PushSettingsFormat : JsonSerializerContext;
