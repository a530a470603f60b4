namespace Quorvel.Assets;

/// <summary>What one asset needs.</summary>
public sealed class DependencyData
{
    /// <summary>The asset's path.</summary>
    public string ap = "";

    /// <summary>Changes with <see cref="dps"/>.</summary>
    public string dh = "";

    /// <summary>Paths of the assets that it needs.</summary>
    public string[] dps = [];
}

/// <summary>Of all assets. The game itself goes by bundles, whose needs stand in the manifests.</summary>
public sealed class FullDependenciesDB
{
    public DependencyData[] DependencyDatas = [];
}
