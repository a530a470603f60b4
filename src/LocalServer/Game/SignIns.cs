using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablet.LocalServer;

/// <summary>
/// Stands for the providers of accounts elsewhere. Their tokens say who has signed in; the game server believes nothing else, since anybody can send
/// an id.
/// </summary>
internal sealed class SignIns(string folder, TimeProvider clock)
{
    private static readonly TimeSpan TokenLasts = TimeSpan.FromDays(60);

    private static readonly string Header = Pack("""{"alg":"HS256","typ":"JWT"}""");

    private readonly Lazy<byte[]> key = new(() => PrivateFile.ReadKey(Path.Combine(folder, "accounts.key"), static () => RandomNumberGenerator.GetBytes(32)));

    public (string Id, string Token, DateTime Expires) Make(ELoginType provider, string name)
    {
        var expires = clock.GetUtcNow() + TokenLasts;
        var id = Convert.ToHexStringLower(Sign($"{provider} {name.ToUpperInvariant()}").AsSpan(0, 12));
        var content = new Claims { Provider = provider.ToString(), Id = id, Name = name, Expires = expires.ToUnixTimeSeconds() };
        var claims = Pack(JsonSerializer.Serialize(content, SignInJson.Default.Claims));
        return (id, $"{Header}.{claims}.{Base64Url.EncodeToString(Sign($"{Header}.{claims}"))}", expires.UtcDateTime);
    }

    /// <summary>Null for a token that isn't the provider's own, or no longer good.</summary>
    public Claims? Read(ELoginType provider, string? token)
    {
        if (token?.LastIndexOf('.') is not (> 0 and var end))
            return null;
        var proof = Base64Url.EncodeToString(Sign(token[..end]));
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(token[(end + 1)..]), Encoding.UTF8.GetBytes(proof)))
            return null;
        var content = Base64Url.DecodeFromChars(token.AsSpan(0, end)[(token.IndexOf('.') + 1)..]);
        var claims = JsonSerializer.Deserialize(content, SignInJson.Default.Claims);
        return claims?.Provider == provider.ToString() && clock.GetUtcNow().ToUnixTimeSeconds() < claims.Expires ? claims : null;
    }

    private static string Pack(string json) => Base64Url.EncodeToString(Encoding.UTF8.GetBytes(json));

    private byte[] Sign(string text) => HMACSHA256.HashData(key.Value, Encoding.UTF8.GetBytes(text));

    internal sealed class Claims
    {
        [JsonPropertyName("iss")]
        public string? Provider { get; set; }

        [JsonPropertyName("sub")]
        public string? Id { get; set; }

        [JsonPropertyName("name")]
        public string? Name { get; set; }

        /// <summary>Unix seconds.</summary>
        [JsonPropertyName("exp")]
        public long Expires { get; set; }
    }
}

[JsonSerializable(typeof(SignIns.Claims))]
internal sealed partial class SignInJson : JsonSerializerContext;
