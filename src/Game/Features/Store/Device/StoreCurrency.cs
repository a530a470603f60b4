using System.Globalization;

namespace Quorvel.Purchasing;

/// <summary>What people pay with where the player lives, at a round rate. Dollars where the practice store knows none.</summary>
public sealed class StoreCurrency
{
    private static readonly Dictionary<string, decimal> PerDollar = new()
    {
        ["USD"] = 1, ["EUR"] = 1, ["GBP"] = 0.8m, ["CAD"] = 1.4m, ["AUD"] = 1.5m, ["CHF"] = 0.9m, ["PLN"] = 4, ["BRL"] = 5, ["MXN"] = 20, ["JPY"] = 150, ["KRW"] = 1400, ["IDR"] = 16_000,
    };

    private readonly string country;

    /// <param name="country">Two letters.</param>
    public StoreCurrency(string country)
    {
        try
        {
            Code = new RegionInfo(country).ISOCurrencySymbol;
        }
        catch (ArgumentException)
        {
            Code = "";
        }
        (Code, this.country) = PerDollar.ContainsKey(Code) ? (Code, country) : ("USD", "US");
    }

    public string Code { get; }

    /// <summary>Prices are written as the rest of the game is, also when the player has chosen another language.</summary>
    private CultureInfo Culture => CultureInfo.GetCultureInfo($"{DataEntityManager.Instance.LanguageCode}-{country}");

    public decimal Convert(decimal dollars) => Math.Round(dollars * PerDollar[Code], Culture.NumberFormat.CurrencyDecimalDigits);

    public string Write(decimal amount) => amount.ToString("C", Culture);
}
