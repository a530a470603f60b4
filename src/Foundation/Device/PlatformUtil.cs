using System.Globalization;

namespace Quorvel.CoreUtil;

public static class PlatformUtil
{
    public enum EAppleDeviceType
    {
        iPhone,
        iPad,
        iPod,
        Watch,
    }

    /// <summary>Opens http, https and mailto addresses; anything else is refused, since links come from texts and from the server.</summary>
    /// <returns>False when nothing opened.</returns>
    public static bool OpenURL(string url)
    {
        if (Platform.Current.OpenAddress(url))
            return true;
        if (url.StartsWith("http", StringComparison.Ordinal))
            NoBrowser?.Invoke(url);
        return false;
    }

    /// <summary>Hears of pages that nothing opened: the player would wait for them.</summary>
    public static Action<string>? NoBrowser { private get; set; }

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

    /// <summary>Takes a model such as "iPhone12,3" apart. False for what is none.</summary>
    public static bool GetAppleDeviceModelNumber(string model, out string? type, out int major, out int minor)
    {
        (type, major, minor) = (null, 0, 0);
        var name = model.TrimEnd([.. "0123456789,"]);
        if (!Enum.GetNames<EAppleDeviceType>().Contains(name))
            return false;
        type = name;
        return model[name.Length..].Split(',') is [var first, var second]
            && int.TryParse(first, CultureInfo.InvariantCulture, out major) && int.TryParse(second, CultureInfo.InvariantCulture, out minor);
    }

    public static bool IsHighPerformanceAppleDevice() => IsHighPerformanceAppleDevice(DeviceUtil.DeviceModel);

    /// <summary>What is not known to be old counts as fast.</summary>
    public static bool IsHighPerformanceAppleDevice(string model) =>
        !GetAppleDeviceModelNumber(model, out var type, out var major, out _) || type switch
        {
            nameof(EAppleDeviceType.iPhone) => major >= 10,
            nameof(EAppleDeviceType.iPad) => major >= 11,
            _ => true,
        };

    /// <summary>No store has installed a desktop program.</summary>
    public static string GetInstallerPackageName() => "";

    public static string QueryInstallerPackageName() => "";
}
