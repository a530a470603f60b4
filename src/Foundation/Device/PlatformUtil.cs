using System.Globalization;

namespace Quorvel.CoreUtil;

public static class PlatformUtil
{
    /// <summary>Opens http, https and mailto addresses; anything else is refused, since links come from texts and from the server.</summary>
    public static void OpenURL(string url) => Platform.Current.OpenAddress(url);

    /// <summary>Two capital letters, or "Unknown".</summary>
    public static string GetCountryCode() => Platform.Current.Country;

    /// <summary>Lower case, begins with the language's two letters; Chinese ends in "hans" or "hant".</summary>
    public static string GetLanguageCode()
    {
        var name = Platform.Current.Language.ToLowerInvariant();
        if (name.Length == 0)
            return "Unknown";
        if (!name.StartsWith("zh", StringComparison.Ordinal))
            return name;
        // Some systems name the script and a region after it, others the region only.
        var isTraditional = name.Contains("hant") || (!name.Contains("hans") && name[^2..] is "tw" or "hk" or "mo");
        return isTraditional ? "zh-hant" : "zh-hans";
    }

    public static string GetCurrencyCode()
    {
        try { return new RegionInfo(GetCountryCode()).ISOCurrencySymbol; }
        catch (ArgumentException) { return "Unknown"; }
    }

    /// <summary>No store has installed a desktop program.</summary>
    public static string GetInstallerPackageName() => "";

    public static string QueryInstallerPackageName() => "";
}
