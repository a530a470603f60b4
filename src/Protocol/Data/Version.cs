/*
 * Represents a version as three numbers and compares versions by packing these into one int.
 * FromString reads the dotted text that ToString writes. Equality, hash code, CompareTo and the
 * operators all go through IntVersion, so they agree with each other. The fields can be changed,
 * so leave a version alone while it is a dictionary key, and leave the shared constants alone
 * altogether.
 */
using System.Globalization;

namespace Server.Models.Data;

/// <summary>A version of the game. Minor and revision are compared right up to 255.</summary>
[WireRecord]
public sealed class Version : IComparable, IComparable<Version>
{
    public static readonly Version V2_1_0 = Of(2, 1, 0);
    public static readonly Version V2_2_0 = Of(2, 2, 0);
    public static readonly Version V2_2_1 = Of(2, 2, 1);
    public static readonly Version V2_2_2 = Of(2, 2, 2);
    public static readonly Version V2_2_3 = Of(2, 2, 3);
    public static readonly Version V2_3_0 = Of(2, 3, 0);
    public static readonly Version V2_3_1 = Of(2, 3, 1);
    public static readonly Version V2_3_2 = Of(2, 3, 2);
    public static readonly Version V2_3_3 = Of(2, 3, 3);
    public static readonly Version V2_3_4 = Of(2, 3, 4);
    public static readonly Version V2_3_5 = Of(2, 3, 5);
    public static readonly Version V2_3_6 = Of(2, 3, 6);
    public static readonly Version V2_3_7 = Of(2, 3, 7);

    public int Major;
    public int Minor;
    public int Revision;

    /// <summary>Reads three numbers with dots between them.</summary>
    /// <param name="version">0.0.0 when the text is something else.</param>
    public static bool FromString(string? text, out Version version)
    {
        // Set before the parsing, so that a failure leaves 0.0.0 and not null.
        version = new Version();
        if (text?.Split('.') is not [var first, var second, var third]
            || !TryParse(first, out var major) || !TryParse(second, out var minor) || !TryParse(third, out var revision))
            return false;
        version = Of(major, minor, revision);
        return true;

        static bool TryParse(string part, out int number) => int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);
    }

    /// <summary>
    /// 2.3.0 gives 2 * 65536 + 3 * 256 + 0 = 131840, which is above 131587 for 2.2.3.
    /// </summary>
    public static int IntVersion(int major, int minor, int revision) => major << 16 | minor << 8 | revision;

    /// <summary>The three numbers in one, by which versions are compared.</summary>
    public int IntVersion() => IntVersion(Major, Minor, Revision);

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Major}.{Minor}.{Revision}");

    public bool Equals(Version? other) => other is not null && IntVersion() == other.IntVersion();

    /// <summary>
    /// An object of another type becomes null and so is unequal; nothing is thrown.
    /// </summary>
    public override bool Equals(object? other) => Equals(other as Version);

    public override int GetHashCode() => IntVersion();

    /// <summary>
    /// Null sorts before any version.
    /// </summary>
    public int CompareTo(Version? other) => other is null ? 1 : IntVersion().CompareTo(other.IntVersion());

    /// <summary>
    /// Unlike Equals, this throws InvalidCastException for an object of another type.
    /// </summary>
    public int CompareTo(object? other) => CompareTo((Version?)other);

    /// <summary>
    /// The null tests use "is", because == would call this operator again without end.
    /// </summary>
    public static bool operator ==(Version? left, Version? right) => left is null ? right is null : left.Equals(right);

    public static bool operator !=(Version? left, Version? right) => !(left == right);

    /// <summary>
    /// The four order operators need a left side that is not null; a null right side counts as
    /// lower.
    /// </summary>
    public static bool operator <(Version left, Version right) => left.CompareTo(right) < 0;

    public static bool operator <=(Version left, Version right) => left.CompareTo(right) <= 0;

    public static bool operator >(Version left, Version right) => left.CompareTo(right) > 0;

    public static bool operator >=(Version left, Version right) => left.CompareTo(right) >= 0;

    private static Version Of(int major, int minor, int revision) => new() { Major = major, Minor = minor, Revision = revision };
}
