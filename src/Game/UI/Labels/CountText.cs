using System.Globalization;

namespace Quorvel.UI;

/// <summary>Large counts and decimals, written as the player's language does it.</summary>
internal static class CountText
{
    private static CultureInfo Culture => DataEntityManager.Instance.LanguageCode is > ELanguageCode.Hant and var language ? CultureInfo.GetCultureInfo(language.ToString()) : CultureInfo.InvariantCulture;

    public static string Of(int count) => count.ToString("N0", Culture);

    public static string WithTenths(double number) => number.ToString("F1", Culture);
}
