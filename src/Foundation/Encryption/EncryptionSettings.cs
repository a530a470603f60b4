namespace Quorvel.CoreUtil;

/// <summary>
/// What the ciphers take when a caller names no key or password of its own, and the salt of all passwords. The program holds no secrets:
/// whoever uses these ciphers sets them first, and both sides need the same.
/// </summary>
public static class EncryptionSettings
{
    /// <summary>Of <see cref="VantorUtils.AESEncryption"/>.</summary>
    public static string Key { get => field ?? throw NotSet(nameof(Key)); set; }

    /// <summary>Of <see cref="EncryptUtil"/> and <see cref="EncryptUtility"/>.</summary>
    public static string Password { get => field ?? throw NotSet(nameof(Password)); set; }

    /// <summary>Eight bytes.</summary>
    public static byte[] Salt { get => field ?? throw NotSet(nameof(Salt)); set; }

    private static InvalidOperationException NotSet(string name) => new($"{nameof(EncryptionSettings)}.{name} has to be set first.");
}
