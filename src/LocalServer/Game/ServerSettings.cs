using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablet.LocalServer;

/// <summary>What only a server knows. The content builder makes it of content/Server and of the chapters that exist.</summary>
public sealed class ServerSettings
{
    public List<StorySettings> Stories { get; set; } = [];

    public LobbySettings Lobby { get; set; } = new();

    public PlayerSettings Players { get; set; } = new();

    /// <summary>Without the file the server has no stories, but serves content and players all the same.</summary>
    public static ServerSettings Load(string file) =>
        File.Exists(file) ? JsonSerializer.Deserialize(File.ReadAllBytes(file), ServerJson.Default.ServerSettings)! : new();
}

public sealed class StorySettings
{
    public required string Code { get; set; }

    public List<string> Tags { get; set; } = [];

    public EPairing Pairing { get; set; } = EPairing.Empty;

    /// <summary>Above 0 in the recommended list, which is sorted by this number.</summary>
    public int Recommend { get; set; }

    public bool AdultContent { get; set; }

    /// <summary>Of the whole story, unwritten ones included. More chapters than exist: the story goes on.</summary>
    public int PlannedChapters { get; set; }

    public SeriesSettings? Series { get; set; }

    /// <summary>What readers of its end may like, and what may suit those who left it early.</summary>
    public List<string> Similar { get; set; } = [];

    public List<string> Dissimilar { get; set; } = [];

    /// <summary>From the scripts; not to be written by hand.</summary>
    public List<ChapterSettings> Chapters { get; set; } = [];
}

public sealed class SeriesSettings
{
    public required string Id { get; set; }

    /// <summary>Counts from 1, without gaps.</summary>
    public int Order { get; set; }

    public bool CompletePrevious { get; set; }

    public bool DataInherit { get; set; }
}

public sealed class ChapterSettings
{
    /// <summary>Names of <see cref="ELanguageCode"/>.</summary>
    public List<string> Languages { get; set; } = [];

    /// <summary>The script versions in which the chapter exists, 0 for the usual one.</summary>
    public List<int> Versions { get; set; } = [];
}

/// <summary>The pages of the lobby. Lists name stories by code.</summary>
public sealed class LobbySettings
{
    /// <summary>Rows of the discover page, from top to bottom.</summary>
    public List<RowSettings> Rows { get; set; } = [];

    /// <summary>By a row's category, by language, or under "DayPass".</summary>
    public Dictionary<string, List<string>> Lists { get; set; } = [];

    public List<string> Carousel { get; set; } = [];

    public List<string> PromotedTags { get; set; } = [];

    /// <summary>What a new player can choose from, by taste.</summary>
    public Dictionary<string, List<string>> Newcomers { get; set; } = [];

    /// <summary>When a story's latest chapter came out: it is pointed out until that week ends.</summary>
    public Dictionary<string, DateOnly> Weekly { get; set; } = [];
}

public sealed class RowSettings
{
    /// <summary>"CategoryTypes", "Languages", "Weekly", "Bookvault", "MyFavorite", "WatchAD", "Category", "TopCharts" or "VIPCard".</summary>
    public required string Kind { get; set; }

    public string? Category { get; set; }
}

public sealed class PlayerSettings
{
    /// <summary>The first purse.</summary>
    public int Diamonds { get; set; }

    public int Tickets { get; set; }

    public int Coins { get; set; }

    public ReadingPassSettings ReadingPass { get; set; } = new();

    /// <summary>What a player types to have the account deleted, in any language.</summary>
    public List<string> DeletionConsent { get; set; } = [];

    /// <summary>Every player gets each of them once.</summary>
    public List<MailSettings> Mails { get; set; } = [];

    /// <summary>Brings what a diamond card pays each day. The diamonds are those that the game promises; not to be written by hand.</summary>
    public MailSettings? DiamondCard { get; set; }

    public List<GiftCodeSettings> GiftCodes { get; set; } = [];
}

/// <summary>Seasons follow each other without a gap.</summary>
public sealed class ReadingPassSettings
{
    /// <summary>On which season 1 began, at 0:00 UTC.</summary>
    public DateOnly FirstDay { get; set; } = new(2026, 1, 5);

    public int Weeks { get; set; } = 4;

    /// <summary>Take turns.</summary>
    public List<int> BonusPlans { get; set; } = [1];
}

public sealed class MailSettings
{
    /// <summary>Never used for another mail.</summary>
    public required string Id { get; set; }

    /// <summary>By name of <see cref="ELanguageCode"/>.</summary>
    public Dictionary<string, MailTextSettings> Texts { get; set; } = [];

    public int Diamonds { get; set; }

    public int Tickets { get; set; }

    public int Coins { get; set; }
}

public sealed class MailTextSettings
{
    public required string Title { get; set; }

    public string SubTitle { get; set; } = "";

    public required string Text { get; set; }
}

public sealed class GiftCodeSettings
{
    public required string Code { get; set; }

    public int Diamonds { get; set; }

    public int Tickets { get; set; }

    public int Coins { get; set; }

    /// <summary>Everybody may use a shared code once.</summary>
    public ERedemptionCodeSharingMode Sharing { get; set; } = ERedemptionCodeSharingMode.Shared;

    /// <summary>Of all players together, for codes that are shared with times.</summary>
    public int Uses { get; set; }

    /// <summary>For codes of specified users.</summary>
    public List<int> Players { get; set; } = [];

    /// <summary>The last day on which the code works.</summary>
    public DateOnly? Until { get; set; }
}

[JsonSourceGenerationOptions(UseStringEnumConverter = true, UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true, DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull)]
[JsonSerializable(typeof(ServerSettings))]
[JsonSerializable(typeof(List<StorySettings>))]
[JsonSerializable(typeof(Review))]
public sealed partial class ServerJson : JsonSerializerContext;
