using System.Text.RegularExpressions;

namespace Quorvel.UI;

/// <summary>Tells what can be an e-mail address.</summary>
public static class EmailAddress
{
    public const int MaxEmailAddressLength = 64;

    private const string Foreign = @"\u00A0-\uD7FF\uF900-\uFDCF\uFDF0-\uFFEF";
    private const string Atom = $@"[a-z0-9!#$%&'*+\-/=?^_`{{|}}~{Foreign}]+";
    private const string Fold = @"(([ \t]*\r\n)?[ \t]+)?";
    private const string Quoted = $@"""({Fold}([\x01-\x08\x0B\x0C\x0E-\x1F\x7F\x21\x23-\x5B\x5D-\x7E{Foreign}]|\\[\x01-\x09\x0B\x0C\x0D-\x7F{Foreign}]))*{Fold}""";
    private const string Inner = $@"[a-z0-9\-._~{Foreign}]*";
    private const string Label = $"[a-z0-9{Foreign}]({Inner}[a-z0-9{Foreign}])?";
    private const string LastLabel = $"[a-z{Foreign}]({Inner}[a-z{Foreign}])?";

    // Without backtracking no text that somebody pastes can keep the game busy.
    private static readonly Regex EmailRegex = new($@"^({Atom}(\.{Atom})*|{Quoted})@({Label}\.)+{LastLabel}\.?\z",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.ExplicitCapture | RegexOptions.NonBacktracking);

    public static bool IsValid(string? address) => address is { Length: > 0 and <= MaxEmailAddressLength } && EmailRegex.IsMatch(address);
}
