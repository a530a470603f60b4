/*
 * Draws new credentials and checks that a stored enrollment record agrees with itself before it is
 * used. ValidateSnapshot runs on each load and ties the fields together: project and installation
 * id come as a pair, an installation needs a credential, and no installation or credential occurs
 * twice. ValidateIdentifier also checks the app id and the ids that the server answers with. A
 * broken rule is told by an exception.
 */
using System.Security.Cryptography;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>What a stored enrollment must hold to.</summary>
public sealed partial class PushInstallationEnrollment
{
    /// <summary>Never to change: stored credentials begin with it.</summary>
    private const string CredentialPrefix = "bcn_i_";
    /// <summary>
    /// The 6 characters of the prefix and 64 hex digits.
    /// </summary>
    private const int CredentialLength = 70;

    private static string NewCredential() => CredentialPrefix + RandomNumberGenerator.GetHexString(64, lowercase: true);

    /// <exception cref="FormatException">A rule is broken.</exception>
    internal static void ValidateSnapshot(PushInstallationEnrollmentSnapshot snapshot, string serverBaseUrl, string appId)
    {
        static void Require(bool holds)
        {
            if (!holds)
                throw new FormatException();
        }

        Require(snapshot.ServerBaseUrl == serverBaseUrl && snapshot.AppId == appId);
        // Revision 0 means that there is no record, so a stored one begins at 1.
        Require(snapshot.Revision >= 1 && snapshot.ClientSequence >= 0);
        Require(snapshot.ProjectId is null == snapshot.InstallationId is null);
        if (snapshot.Credential is not null)
            ValidateCredential(snapshot.Credential);
        // Without ids the record is either waiting for the server, with a credential, or cleared,
        // without one. Sequence numbers belong to an installation, so there can't be any yet.
        if (snapshot.InstallationId is null)
        {
            Require(snapshot.ClientSequence == 0);
        }
        else
        {
            Require(snapshot.Credential is not null);
            ValidateIdentifier(snapshot.InstallationId);
            ValidateIdentifier(snapshot.ProjectId);
        }
        Require(snapshot.RetiredInstallations.Count <= MaximumRetiredInstallations);
        // Begins with the current installation, so that a retired entry equal to it is refused
        // just like two equal retired ones.
        var installations = new HashSet<string?>(StringComparer.Ordinal) { snapshot.InstallationId };
        var credentials = new HashSet<string?>(StringComparer.Ordinal) { snapshot.Credential };
        foreach (var retired in snapshot.RetiredInstallations)
        {
            Require(retired is not null);
            ValidateIdentifier(retired!.ProjectId);
            ValidateIdentifier(retired.InstallationId);
            ValidateCredential(retired.Credential);
            Require(installations.Add(retired.InstallationId) && credentials.Add(retired.Credential));
        }
    }

    internal static void ValidateCredential(string? credential)
    {
        // For null the length is null, which differs from 70, so StartsWith isn't reached.
        if (credential?.Length != CredentialLength || !credential.StartsWith(CredentialPrefix, StringComparison.Ordinal)
            || credential.AsSpan(CredentialPrefix.Length).ContainsAnyExcept("0123456789abcdef"))
            throw new FormatException();
    }

    /// <summary>Ids become parts of paths.</summary>
    internal static void ValidateIdentifier(string? value)
    {
        const string parameterName = "identifier";
        // The limit is in UTF-8 bytes: 128 ASCII letters pass, 43 characters of three bytes each
        // make 129 and don't.
        if (string.IsNullOrWhiteSpace(value) || value.Trim() != value || PushHttpValidation.GetUtf8ByteCount(value, parameterName) > 128)
            throw new ArgumentException("Enrollment identifiers must be nonempty bounded strings.", parameterName);
        PushHttpValidation.ValidatePathSegment(value, parameterName);
        // The percent sign is refused because %2F would stand for a slash.
        if (value.AsSpan().ContainsAny('/', '\\', '%'))
            throw new ArgumentException("Enrollment identifiers cannot contain path separators or escapes.", parameterName);
    }
}
