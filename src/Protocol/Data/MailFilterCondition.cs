/*
 * Carries a mail's audience as plain data, which MailModel holds in FilterCondition, or null there
 * when no condition is set.
 */
namespace Server.Models.Data;

/// <summary>Whom the server sends a mail to.</summary>
[WireRecord]
public sealed class MailFilterCondition
{
    public List<string> Versions = [];
    public MailVersionComparison VersionComparison;
    public List<EPlatform> Platforms = [];
    public long FirstLoginTime;
    /// <summary>
    /// True in a new condition, unlike the usual default of a bool.
    /// </summary>
    public bool IsAfterFirstLoginTime = true;
    public List<string>? IncludedTags;
    public List<string>? ExcludedTags;
}

public enum MailVersionComparison
{
    Equal,
    GreaterEqual,
    LessEqual,
}
