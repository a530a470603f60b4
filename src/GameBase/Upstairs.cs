using Quorvel.Scene;

namespace Quorvel;

/// <summary>
/// What content, views and sounds have to know of the game that stands on them. The game fills <see cref="Game"/> before any code of its own
/// runs; without a game, as in a tool, the answers here hold.
/// </summary>
public class Upstairs
{
    public static Upstairs Game { get; set; } = new();

    public virtual ESceneType Scene => ESceneType.Loading;

    /// <summary>Being read; the chapter counts from 1.</summary>
    public virtual (string Story, int Index) OpenChapter => ("", 0);

    /// <summary>This start has got its content, so that everything can be shown.</summary>
    public virtual bool HasContent => true;

    /// <summary>A developer's or tester's game.</summary>
    public virtual bool IsForDevelopers => false;

    /// <summary>The player is asked what to do without the server: no request is under way that could lock the screen.</summary>
    public virtual bool IsSessionLost => false;

    // The device's settings

    /// <summary>Unknown until the player has chosen one or one was found.</summary>
    public virtual ELanguageCode Language { get; set; } = ELanguageCode.Unknown;

    public virtual bool IsMusicOn => true;

    public virtual bool IsSoundOn => true;

    // The player

    /// <summary>After the login. Before, nobody knows what has been read.</summary>
    public virtual bool KnowsPlayer => false;

    /// <summary>The plan of the season's rewards and its time in Unix seconds; all 0 without a season.</summary>
    public virtual (int Plan, long Start, long End) ReadingSeason => default;

    /// <summary>Null for a story that was never begun.</summary>
    public virtual BriefStoryData? GetStoryBrief(string? storyCode) => null;

    /// <summary>Begun, or at least entered.</summary>
    public virtual bool HasPlayed(string storyCode) => false;

    public virtual List<string> GetStoriesWithCompletedLast(List<string> storyCodes) => storyCodes;

    public virtual List<string> GetCarouselStoriesForDisplay(List<string> storyCodes, int maxCount) => [.. storyCodes.Take(maxCount)];

    // Reports

    /// <summary>A fault that the game survives.</summary>
    /// <param name="stackTrace">Where it happened, or what led to it.</param>
    public virtual void ReportFault(string message, string stackTrace) { }

    /// <summary>Goes along with the next fault.</summary>
    public virtual void NoteForFaults(string message) { }

    public virtual void ReportHostChange(string configUrl, string resUrl, string audioUrl) { }

    public virtual void ReportHttpError(string url, string path, string encodedPath, long httpCode, string ranges, string error, long start, long size) { }
}
