using Quorvel.CoreUtil;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class ReadingRewardTests : IDisposable
{
    private readonly GameWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(-1, false)]
    [InlineData(0, true)]
    [InlineData(10, true)]
    [InlineData(11, false)]
    public void ASeasonLastsFromItsFirstSecondToItsLast(int secondsFromStart, bool isRunning)
    {
        const long start = 1_935_000_000;
        var player = PlayerDataManager.Instance;
        // Chapters can also be read before anybody knows the time.
        Assert.False(player.IsInReadingRewardDuration());

        player.InitReadingLicenseModel(new ReadingLicenseModel { StartTime = start * 1000 + 500, EndTime = (start + 10) * 1000 });
        TimeUtil.SetupStartPoint((start + secondsFromStart) * 1000);
        Assert.Equal(isRunning, player.IsInReadingRewardDuration());
    }

    /// <summary>New players read before they see the lobby, which begins the season.</summary>
    [Fact]
    public void TheFirstStoryCountsForTheSeason()
    {
        GameWorld.LogIn();
        var player = PlayerDataManager.Instance;
        player.InitReadingLicenseModel(new ReadingLicenseModel { Id = 1 });
        player.AddReadingRewardExp(30);
        player.RefreshNewReadingRewardActive();
        Assert.Equal(30, player.ReadingRewardExp);
    }

    /// <summary>It was bought by a clock that was ahead.</summary>
    [Fact]
    public void APassForALaterSeasonCountsInThisOne()
    {
        GameWorld.LogIn();
        var player = PlayerDataManager.Instance;
        player.InitReadingLicenseModel(new ReadingLicenseModel { Id = 9 });
        player.AddReadingRewardLicense(9);
        player.InitReadingLicenseModel(new ReadingLicenseModel { Id = 1 });
        player.RefreshNewReadingRewardActive();
        Assert.True(player.ReadingRewardIsAdvanced);
    }
}
