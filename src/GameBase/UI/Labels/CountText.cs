using System.Globalization;

namespace Quorvel.UI;

/// <summary>Numbers and dates, written as the game's language does it, whatever the computer's is.</summary>
internal static class CountText
{
    private const string NoBreak = "\u00A0";

    private static bool IsFrench => DataEntityManager.Instance.LanguageCode == ELanguageCode.Fr;

    private static CultureInfo Culture => CultureOf(DataEntityManager.Instance.LanguageCode);

    public static string Of(int count) => Of(count, DataEntityManager.Instance.LanguageCode);

    public static string Of(int count, ELanguageCode language) => count.ToString("N0", CultureOf(language));

    /// <summary>So many of the thing beside it: "×1,200".</summary>
    public static string Times(int count) => "×" + Of(count);

    /// <summary>What a reward adds: "+1,200".</summary>
    public static string Plus(int count) => "+" + Of(count);

    /// <param name="count">As a script has it: "1200" or "9.2k".</param>
    public static string OfScript(string count)
    {
        var unit = count.TrimStart([.. "0123456789."]);
        return decimal.TryParse(count[..^unit.Length], NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var number)
            ? number.ToString("N" + number.Scale, Culture) + unit : count;
    }

    public static string WithTenths(double number) => number.ToString("N1", Culture);

    /// <summary>1999 is "1.9K": never more than there are.</summary>
    public static string Short(long number) => number switch
    {
        <= 1000 => number.ToString(CultureInfo.CurrentCulture),
        <= 1000000 => WithTenths(number / 100 / 10.0) + "K",
        _ => WithTenths(number / 100000 / 10.0) + "M",
    };

    /// <param name="number">In hundredths.</param>
    public static string Percent(double number) => number.ToString(Culture) + (IsFrench ? NoBreak + "%" : "%");

    /// <summary>A size on the disk: "2.5 MB". No line breaks before its unit.</summary>
    public static string OfBytes(long size)
    {
        var text = Short(size);
        var unit = char.IsLetter(text[^1]) ? text[^1..] : "";
        return text[..^unit.Length] + NoBreak + unit + (IsFrench ? "o" : "B");
    }

    public static string Moment(DateTime time) => time.ToString("d MMM yyyy, HH:mm", Culture);

    private static CultureInfo CultureOf(ELanguageCode language) =>
        language > ELanguageCode.Hant ? CultureInfo.GetCultureInfo(language.ToString()) : CultureInfo.InvariantCulture;
}
