using System.Security.Cryptography;
using System.Text;

namespace Quorvel.Login;

/// <summary>With which identity this device logs in.</summary>
public static class LoginManager
{
    private const string LoginTypeKey = "LoginTypeKey", IDTokenKey = "IDTokenKey";

    private static readonly string Tag = $"[{nameof(LoginManager)}]";

    /// <summary>Of the last login or binding; None before the first.</summary>
    public static ELoginType RecordedLoginType
    {
        get
        {
            var type = (ELoginType)Preferences.GetInt(LoginTypeKey, (int)ELoginType.None);
            if (Enum.IsDefined(type))
                return type;
            LogUtil.Error("{0} Unknown LoginType with IntValue {1}", Tag, (int)type);
            return ELoginType.None;
        }
        set
        {
            Preferences.SetInt(LoginTypeKey, (int)value);
            Preferences.Save();
        }
    }

    /// <summary>Logs the player in again without asking the provider. Kept under this installation's key; empty when there is none.</summary>
    public static string IDToken
    {
        get => Unlock(Preferences.GetText(IDTokenKey));
        set
        {
            Preferences.SetText(IDTokenKey, Lock(value));
            Preferences.Save();
        }
    }

    /// <param name="callback">Gets the identity to log in with, exactly once. No provider can be asked on this device: an account that was
    /// reached by one is reached by the server's token, without an id, and else by the device.</param>
    public static void CheckLoginState(Action<ELoginType, string?, ISocialData?> callback)
    {
        var recorded = RecordedLoginType;
        if (recorded is ELoginType.Facebook or ELoginType.Google or ELoginType.Apple && IDToken.Length > 0)
        {
            callback(recorded, null, null);
            return;
        }
        if (recorded != ELoginType.Device)
            RecordedLoginType = ELoginType.Device;
        callback(ELoginType.Device, DeviceUtil.FixedDeviceId, null);
    }

    private static string Lock(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return "";
        using var aes = new AesGcm(Vault.Key(IDTokenKey), AesGcm.TagByteSizes.MaxSize);
        var (nonce, plain) = (RandomNumberGenerator.GetBytes(AesGcm.NonceByteSizes.MaxSize), Encoding.UTF8.GetBytes(text));
        var (locked, tag) = (new byte[plain.Length], new byte[AesGcm.TagByteSizes.MaxSize]);
        aes.Encrypt(nonce, plain, locked, tag);
        return Convert.ToBase64String([.. nonce, .. tag, .. locked]);
    }

    private static string Unlock(string text)
    {
        try
        {
            var (nonce, tag) = (AesGcm.NonceByteSizes.MaxSize, AesGcm.TagByteSizes.MaxSize);
            var bytes = Convert.FromBase64String(text);
            if (bytes.Length <= nonce + tag)
                return "";
            using var aes = new AesGcm(Vault.Key(IDTokenKey), tag);
            var plain = new byte[bytes.Length - nonce - tag];
            aes.Decrypt(bytes.AsSpan(0, nonce), bytes.AsSpan(nonce + tag), bytes.AsSpan(nonce, tag), plain);
            return Encoding.UTF8.GetString(plain);
        }
        catch (Exception fault) when (fault is FormatException or CryptographicException)
        {
            LogUtil.Warning($"{Tag} The token for logging in again can't be read: {fault.Message}");
            return "";
        }
    }
}
