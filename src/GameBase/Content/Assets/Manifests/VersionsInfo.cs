/*
 * Turns version texts into three numbers that can be compared. The conversion from string is
 * implicit, so a text can stand on one side of a comparison with a Version: it is parsed first,
 * and CompareTo then decides for all four operators. A text that can't be parsed takes part as
 * 0.0.0.
 */
using System.Globalization;

namespace Quorvel.Assets;

public static class VersionsInfo
{
    /// <summary>Three numbers, of which the first decides, then the second.</summary>
    public readonly record struct Version(int major, int minor, int revision) : IComparable<Version>
    {
        /// <summary>Of a text such as "2.4.0"; more numbers behind it don't count. 0.0.0 with a log line for what is no version.</summary>
        public static implicit operator Version(string? text)
        {
            try
            {
                // Take comes before the parse, so "2.4.0.beta" gives 2.4.0, while "2.4.0-beta"
                // fails at its third part.
                var numbers = (text ?? "").Split('.').Take(3).Select(static part => int.Parse(part, CultureInfo.InvariantCulture)).ToList();
                // A text with too few parts, such as "2.4", fails here at numbers[2]; the catch
                // makes 0.0.0 of it.
                return new Version(numbers[0], numbers[1], numbers[2]);
            }
            catch (Exception fault) when (fault is FormatException or OverflowException or ArgumentOutOfRangeException)
            {
                LogUtil.Error($"Version Parse Error: {text}, Message: {fault.Message}");
                return default;
            }
        }

        /// <summary>
        /// Tuples compare number by number, so 2.10.0 is above 2.9.5.
        /// </summary>
        public int CompareTo(Version other) => (major, minor, revision).CompareTo((other.major, other.minor, other.revision));

        public static bool operator <(Version left, Version right) => left.CompareTo(right) < 0;

        public static bool operator >(Version left, Version right) => left.CompareTo(right) > 0;

        public static bool operator <=(Version left, Version right) => left.CompareTo(right) <= 0;

        public static bool operator >=(Version left, Version right) => left.CompareTo(right) >= 0;

        public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{major}.{minor}.{revision}");
    }
}
