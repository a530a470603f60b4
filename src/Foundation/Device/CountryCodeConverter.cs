using System.Globalization;

namespace Quorvel.CoreUtil;

/// <summary>Finds the two-letter code of a country by its three-letter one.</summary>
public static class CountryCodeConverter
{
    private static readonly Lazy<Dictionary<string, string>> Alpha3ToAlpha2 = new(static () =>
        CultureInfo.GetCultures(CultureTypes.SpecificCultures).Select(static culture => new RegionInfo(culture.Name))
            // Parts of the world are regions too, without such a code.
            .Where(static region => region.ThreeLetterISORegionName.Length == 3).GroupBy(static region => region.ThreeLetterISORegionName)
            .ToDictionary(static group => group.Key, static group => group.First().TwoLetterISORegionName, StringComparer.OrdinalIgnoreCase));

    /// <exception cref="ArgumentException">There is no such country.</exception>
    public static string ToAlpha2(string alpha3)
    {
        if (string.IsNullOrWhiteSpace(alpha3))
            throw new ArgumentException("Country code is empty.", nameof(alpha3));
        return TryToAlpha2(alpha3, out var alpha2) ? alpha2 : throw new ArgumentException("Invalid ISO Alpha-3 country code: " + alpha3, nameof(alpha3));
    }

    /// <param name="alpha2">Empty for none.</param>
    public static bool TryToAlpha2(string? alpha3, out string alpha2)
    {
        alpha2 = alpha3 is null ? "" : Alpha3ToAlpha2.Value.GetValueOrDefault(alpha3.Trim(), "");
        return alpha2.Length > 0;
    }
}
