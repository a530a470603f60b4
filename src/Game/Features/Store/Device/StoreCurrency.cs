using System.Globalization;

namespace Quorvel.Purchasing;

/// <summary>What people pay with where the player lives, at a round rate. Dollars where the practice store knows none.</summary>
public sealed class StoreCurrency
{
    private static readonly Dictionary<string, decimal> PerDollar = new()
    {
        ["USD"] = 1, ["EUR"] = 1, ["GBP"] = 0.8m, ["CAD"] = 1.4m, ["AUD"] = 1.5m, ["CHF"] = 0.9m, ["PLN"] = 4, ["BRL"] = 5, ["MXN"] = 20, ["JPY"] = 150, ["KRW"] = 1400, ["IDR"] = 16_000,
    };

    private readonly CultureInfo culture;

    /// <param name="country">Two letters.</param>
    /// <param name="language">Decides how the price is written.</param>
    public StoreCurrency(string country, string language)
    {
        language = language.Split('-')[0];
        try
        {
            Code = new RegionInfo(country).ISOCurrencySymbol;
            culture = CultureInfo.GetCultureInfo($"{language}-{country}");
        }
        catch (ArgumentException)
        {
            Code = "";
        }
        if (culture is null || !PerDollar.ContainsKey(Code))
            (Code, culture) = ("USD", CultureInfo.GetCultureInfo(language == "fr" ? "fr-US" : "en-US"));
    }

    public string Code { get; }

    public decimal Convert(decimal dollars) => Math.Round(dollars * PerDollar[Code], culture.NumberFormat.CurrencyDecimalDigits);

    public string Write(decimal amount) => amount.ToString("C", culture);
}
