using System.Globalization;
using Server.Models.Data;

namespace Fablet.Desktop;

/// <summary>What the command line can ask for.</summary>
/// <param name="Screenshot">Saves what the window shows after <paramref name="Frames"/> frames, then ends.</param>
/// <param name="Read">The game reads a chapter by itself, saves pictures in this folder, tells how fast it was, and ends.</param>
/// <param name="Story">The game opens in this story, at the beginning of <paramref name="Chapter"/>.</param>
/// <param name="Version">Of the chapter's script; null: the newest.</param>
/// <param name="Script">A file that is read in place of the chapter's script.</param>
/// <param name="Language">The game's language from now on.</param>
/// <param name="Choices">The letters it picks, one after the other.</param>
/// <param name="Server">The address of another game server; then the game runs none. The same server is always written the same way.</param>
/// <param name="PushServer">The address of that server's push server. Null: no messages come from there.</param>
/// <param name="IsDebug">The tools for developers and testers are in reach.</param>
/// <param name="Link">An address that the game follows.</param>
/// <param name="Host">Other built content for the game's own server to offer than what lies beside the program.</param>
internal sealed record LaunchOptions(
    string? Screenshot = null, int Frames = 60, string? Read = null, string Choices = "",
    string Story = "", int Chapter = 1, int? Version = null, string? Script = null,
    string? Host = null, string? Server = null, string? PushServer = null, string Link = "", bool IsDebug = false, ELanguageCode? Language = null)
{
    public const string Usage = """
        Usage: ./play [address] [options]

          address                a link that the game follows
          --chapter S001.1       opens this chapter at its beginning; S001.1.3: the third version of its script
          --script file.fablet   reads this script in place of the chapter's own
          --language Fr          speaks French from now on, or En for English
          --tools                has the tools for writers and testers
          --read folder          reads the chapter by itself, saves pictures there and tells how fast it was
          --choices ABC          the options that it picks on the way
          --screenshot file.png  saves what the window shows, and ends
          --frames n             after so many frames
          --host folder          built content for downloads
          --server address       another game server by its number, such as 127.0.0.1:5080
          --push address         its server for messages, such as 127.0.0.1:5081
        """;

    /// <summary>Null with the reason when an argument is unknown or has no sensible value.</summary>
    public static LaunchOptions? Parse(ReadOnlySpan<string> arguments, out string fault)
    {
        var options = new LaunchOptions();
        fault = "";
        for (var i = 0; i < arguments.Length; i += 2)
        {
            if (arguments[i] == "--tools")
            {
                options = options with { IsDebug = true };
                i--;
                continue;
            }
            if (arguments[i].Contains("://") && Uri.TryCreate(arguments[i], UriKind.Absolute, out _))
            {
                options = options with { Link = arguments[i--] };
                continue;
            }
            var value = i + 1 < arguments.Length ? arguments[i + 1] : "";
            switch (arguments[i])
            {
                case "--screenshot" when value.Length > 0:
                    options = options with { Screenshot = Path.GetFullPath(value) };
                    break;
                case "--frames" when int.TryParse(value, CultureInfo.InvariantCulture, out var frames) && frames > 0:
                    options = options with { Frames = frames };
                    break;
                case "--chapter" when value.Split('.') is [{ Length: > 0 } story, .. var numbers]
                    && Array.ConvertAll(numbers, NumberOf) is [> 0 and var chapter, .. ([] or [>= 0]) and var version]:
                    options = options with { Story = story, Chapter = chapter, Version = version is [var chosen] ? chosen : null };
                    break;
                case "--script" when File.Exists(value):
                    options = options with { Script = Path.GetFullPath(value) };
                    break;
                case "--script" when value.Length > 0:
                    fault = $"There is no file {Path.GetFullPath(value)}.";
                    return null;
                case "--language" when Enum.TryParse<ELanguageCode>(value, ignoreCase: true, out var language)
                    && Enum.IsDefined(language) && language != ELanguageCode.Unknown:
                    options = options with { Language = language };
                    break;
                case "--read" when value.Length > 0:
                    options = options with { Read = Path.GetFullPath(value) };
                    break;
                case "--choices" when value.Length > 0 && value.All(char.IsAsciiLetterUpper):
                    options = options with { Choices = value };
                    break;
                case "--host" when Directory.Exists(Path.Combine(value, "host")):
                    options = options with { Host = Path.GetFullPath(value) };
                    break;
                case "--server" when AddressOf(value) is { } address:
                    if (address is { Scheme: "http", HostNameType: UriHostNameType.Dns })
                    {
                        // A page in a browser can give a name of its own to any machine. So a server answers to its number alone.
                        fault = $"A server is named by its number, such as 10.0.0.7:5080, and not {address.Host}.";
                        return null;
                    }
                    options = options with { Server = address.AbsoluteUri.TrimEnd('/') };
                    break;
                case "--push" when AddressOf(value) is { } address:
                    options = options with { PushServer = address.AbsoluteUri };
                    break;
                case "--host" when value.Length > 0:
                    fault = $"There is no built content in {Path.GetFullPath(value)}: ./play makes it in artifacts/content.";
                    return null;
                default:
                    fault = $"\"{string.Join(' ', arguments[i..])}\" is not understood.\n{Usage}";
                    return null;
            }
        }
        fault = options is { Script: not null, Story: "" } ? "--script needs a --chapter in whose place it is read."
            : options is { PushServer: not null, Server: null } ? "--push needs the --server that it belongs to."
            : "";
        return fault.Length == 0 ? options : null;
    }

    /// <summary>Null for what is no address. This machine has one name only.</summary>
    private static Uri? AddressOf(string text) =>
        !Uri.TryCreate(text.Contains("://") ? text : "http://" + text, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https") ? null
        : address is { Scheme: "http", Host: "localhost" } ? new UriBuilder(address) { Host = "127.0.0.1" }.Uri
        : address;

    /// <summary>-1 for what is none.</summary>
    private static int NumberOf(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : -1;
}
