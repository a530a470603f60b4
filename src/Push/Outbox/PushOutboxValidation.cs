using System.Text;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>The rules that everything in the outbox keeps, checked when it is made and again when it is read back.</summary>
internal static class PushOutboxValidation
{
    public static Encoding StrictUtf8 => PushHttpValidation.StrictUtf8;

    /// <returns>The value itself.</returns>
    public static string RequireIdentifier(string? value, string parameterName, int maximumUtf8Bytes)
    {
        if (string.IsNullOrWhiteSpace(value) || value.Trim() != value)
            throw new ArgumentException("A non-empty value without surrounding whitespace is required.", parameterName);
        if (GetUtf8ByteCount(value, parameterName) > maximumUtf8Bytes)
            throw new ArgumentOutOfRangeException(parameterName, "The value exceeds its UTF-8 byte limit.");
        if (value.Any(char.IsControl))
            throw new ArgumentException("Control characters are not allowed.", parameterName);
        return value;
    }

    /// <summary>Safe to log and to store: short, and of letters, digits, dots, dashes and underscores.</summary>
    public static string RequireSafeCode(string? value, string parameterName)
    {
        RequireIdentifier(value, parameterName, 128);
        if (value!.Any(unit => !char.IsAsciiLetterOrDigit(unit) && unit is not ('.' or '-' or '_')))
            throw new ArgumentException("Safe codes may contain only ASCII letters, digits, dot, dash, and underscore.", parameterName);
        return value!;
    }

    public static int GetUtf8ByteCount(string value, string parameterName)
    {
        try
        {
            return StrictUtf8.GetByteCount(value);
        }
        catch (EncoderFallbackException exception)
        {
            throw new ArgumentException("The value contains invalid UTF-16.", parameterName, exception);
        }
    }

    public static byte[] GetUtf8Bytes(string value) => StrictUtf8.GetBytes(value);

    public static string GetString(ReadOnlySpan<byte> bytes) => StrictUtf8.GetString(bytes);

    public static void ValidateTimestamp(DateTimeOffset value, string parameterName)
    {
        if (value == default)
            throw new ArgumentException("A timestamp is required.", parameterName);
    }

    /// <summary>The same instant written at another offset is another timestamp here: what is stored has to come back as it was.</summary>
    public static bool TimestampEquals(DateTimeOffset left, DateTimeOffset right) => left.EqualsExact(right);

    public static bool TimestampEquals(DateTimeOffset? left, DateTimeOffset? right) =>
        left.HasValue && right.HasValue && left.Value.EqualsExact(right.Value);
}
