using System.Globalization;

namespace Quorvel.UI;

/// <summary>Large counts and decimals, written as the player's language does it.</summary>
internal static class CountText
{
    private static CultureInfo Culture => DataEntityManager.Instance.LanguageCode is > ELanguageCode.Hant and var language ? CultureInfo.GetCultureInfo(language.ToString()) : CultureInfo.InvariantCulture;

    public static string Of(int count) => count.ToString("N0", Culture);

    public static string WithTenths(double number) => number.ToString("F1", Culture);

    /// <summary>1999 is "1.9K": never more than there are.</summary>
    public static string Short(long number) => number switch
    {
        <= 1000 => number.ToString(CultureInfo.CurrentCulture),
        <= 1000000 => WithTenths(number / 100 / 10.0) + "K",
        _ => WithTenths(number / 100000 / 10.0) + "M",
    };
}
