/*
 * Checks how a version is read from text and how versions compare. The alias makes the bare name
 * mean the model's type and not System.Version.
 */
using Version = Server.Models.Data.Version;

namespace Fablet.ProtocolTests;

public sealed class VersionTests
{
    [Theory]
    [InlineData("2.3.7", "2.3.7")]
    [InlineData(" 2.3.-7", "2.3.-7")]
    [InlineData("2.3", null)]
    [InlineData("2.3.7.1", null)]
    [InlineData("2..7", null)]
    [InlineData("2.3.b", null)]
    [InlineData("2.3.99999999999", null)]
    [InlineData("", null)]
    [InlineData(null, null)]
    public void OnlyThreeNumbersAreAVersion(string? text, string? read)
    {
        Assert.Equal(read is not null, Version.FromString(text, out var version));
        // A text that can't be read still sets the out value, to 0.0.0, so callers have to look at
        // the returned bool.
        Assert.Equal(read ?? "0.0.0", version.ToString());
    }

    [Theory]
    [InlineData("2.0.9", -1)]
    [InlineData("2.1.0", 0)]
    [InlineData("2.10.0", 1)] // numbers, not text
    public void VersionsAreOrderedByTheirNumbers(string text, int order)
    {
        Assert.True(Version.FromString(text, out var version));
        // Only the sign of CompareTo is compared, as its size carries no meaning.
        Assert.Equal(order, Math.Sign(version.CompareTo(Version.V2_1_0)));
        Assert.Equal(order >= 0, version >= Version.V2_1_0);
        Assert.Equal(order == 0, version == Version.V2_1_0);
    }
}
