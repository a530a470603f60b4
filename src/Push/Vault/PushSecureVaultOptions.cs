namespace Tamberly.Beaconry.ServerClient;

/// <summary>Under which names a vault keeps its text. None of them is ever shown.</summary>
public sealed class PushSecureVaultOptions
{
    public const string DefaultNamespace = "com.tamberly.beaconry";

    public PushSecureVaultOptions(
        string namespaceName = DefaultNamespace, string scope = "default", string? iosKeychainService = null,
        string? androidKeyAliasPrefix = null, string? androidDirectoryName = null, string? iosLockDirectory = null)
    {
        Namespace = Identifier(namespaceName, 4096);
        Scope = Identifier(scope, 4096);
        IosKeychainService = Identifier(iosKeychainService ?? namespaceName + ".vault.v1", 4096);
        AndroidKeyAliasPrefix = Identifier(androidKeyAliasPrefix ?? namespaceName + ".vault.v1.", 4032);
        AndroidDirectoryName = Identifier(androidDirectoryName ?? namespaceName + ".vault-v1", 4096);
        if (AndroidDirectoryName is "." or ".." || AndroidDirectoryName.AsSpan().ContainsAny('/', '\\', ':'))
            throw Fault();
        if (iosLockDirectory is null)
            return;
        IosLockDirectory = Identifier(iosLockDirectory, 1023);
        if (iosLockDirectory[0] != '/' || iosLockDirectory.Contains('\\') || iosLockDirectory.Split('/').Any(part => part is "." or ".."))
            throw Fault();
    }

    public string Namespace { get; }

    /// <summary>Tells apart the texts of one program.</summary>
    public string Scope { get; }

    public string IosKeychainService { get; }

    public string AndroidKeyAliasPrefix { get; }

    public string AndroidDirectoryName { get; }

    public string? IosLockDirectory { get; }

    private static ArgumentException Fault() => new("Invalid push secure vault storage options.");

    private static string Identifier(string? value, int maximumUtf8Bytes)
    {
        if (string.IsNullOrEmpty(value) || value.Contains('\0'))
            throw Fault();
        try
        {
            return PushHttpValidation.StrictUtf8.GetByteCount(value) <= maximumUtf8Bytes ? value : throw Fault();
        }
        catch (System.Text.EncoderFallbackException)
        {
            throw Fault();
        }
    }

    public override string ToString() => "Push secure vault options <redacted>";
}

internal static class PushSecureVaultValidation
{
    public const int MaxValueBytes = 1_048_576;
    public const string Failure = "Push secure vault operation failed.";

    public static void Value(string? value, bool allowNull)
    {
        if (value is null)
        {
            if (!allowNull)
                throw new InvalidOperationException(Failure);
            return;
        }
        try
        {
            if (PushHttpValidation.StrictUtf8.GetByteCount(value) > MaxValueBytes)
                throw new InvalidOperationException(Failure);
        }
        catch (System.Text.EncoderFallbackException)
        {
            throw new InvalidOperationException(Failure);
        }
    }
}
