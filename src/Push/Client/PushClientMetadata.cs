using System.Runtime.CompilerServices;

namespace Tamberly.Beaconry.Core;

/// <summary>What the push server knows of the program and the device. Everything may be absent.</summary>
public sealed class PushClientMetadata
{
    internal const int MaximumLength = 256;

    public PushClientMetadata(
        string? appVersion = null, string? osName = null, string? osVersion = null, string? deviceModel = null,
        string? deviceManufacturer = null, string? deviceType = null, string? language = null, string? timezone = null,
        string? deviceId = null, string? loginId = null, string? clientId = null, string? versionCode = null)
    {
        AppVersion = Checked(appVersion);
        OsName = Checked(osName);
        OsVersion = Checked(osVersion);
        DeviceModel = Checked(deviceModel);
        DeviceManufacturer = Checked(deviceManufacturer);
        DeviceType = Checked(deviceType);
        Language = Checked(language);
        Timezone = Checked(timezone);
        DeviceId = Checked(deviceId);
        LoginId = Checked(loginId);
        ClientId = Checked(clientId);
        VersionCode = Checked(versionCode);
    }

    public string? AppVersion { get; }

    public string? OsName { get; }

    public string? OsVersion { get; }

    public string? DeviceModel { get; }

    public string? DeviceManufacturer { get; }

    public string? DeviceType { get; }

    public string? Language { get; }

    public string? Timezone { get; }

    public string? DeviceId { get; }

    public string? LoginId { get; }

    public string? ClientId { get; }

    public string? VersionCode { get; }

    internal static bool IsValid(string value) => value.Length <= MaximumLength && !value.Any(char.IsControl);

    private static string? Checked(string? value, [CallerArgumentExpression(nameof(value))] string parameterName = "") =>
        value is null || IsValid(value)
            ? value
            : throw new ArgumentException("Client metadata must be at most 256 characters without control characters.", parameterName);
}
