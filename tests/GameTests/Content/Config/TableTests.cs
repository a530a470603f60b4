using Quorvel.Config;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class TableTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly TestTables tables = new();

    private static DataEntityManager Config => DataEntityManager.Instance;

    public void Dispose() => world.Dispose();

    [Fact]
    public void WithoutAnyContentTheGameStartsAndSaysWhatIsMissing()
    {
        ResourcesAsset.Source = static (_, _) => null;
        Config.Reload();
        Assert.Equal(5, Config.GetKVInt("NormalTicketGrowMax", 5));
        Assert.Null(Config.GetStoreInfoData("DayPass"));
        Assert.Equal(0, Config.disposablePackageMaxOrder);
        Assert.Contains(world.Faults, fault => fault.Contains("KeyValue_Core"));
    }

    [Fact]
    public void SettingsAnswerTheirCellsAndDefaultsOnlyWithoutARow()
    {
        tables.Add<EntityKeyValue>("Config/Core/KeyValue_Core",
            "Key|IntVal|FloatVal|StringVal|IntArrayVal",
            "NormalTicketTime|1|2",
            "NormalTicketTime|3|1.25",
            "Link||||1 2");
        Assert.Equal(3, Config.GetKVInt("NormalTicketTime", 9));
        Assert.Equal(4500, Config.NORMAL_TICKET_GROW_TIME);
        Assert.Equal("", Config.GetKVString("Link", "default"));
        Assert.Equal([1, 2], Config.GetKVIntArray("Link", [7]));
        Assert.Equal([], Config.GetKVIntArray("NormalTicketTime", [7]));
        Assert.Equal([7], Config.GetKVIntArray("none", [7]));
        Assert.Null(Config.TryGetKVIntArray("none", [7]));
        // There is no such column.
        Assert.Equal([true], Config.GetKVBoolArray("Link", [true]));
        Assert.Empty(world.Faults);
        Assert.Equal(5, Config.GetKVInt("", 5));
        Assert.Equal(["Find KVData with empty key!!!"], world.Faults);
    }

    [Theory]
    [InlineData(4.5f, "Diamonds55")] // 0.49 dollars away, the other one 0.51
    [InlineData(100, "Diamonds700")]
    [InlineData(-1, "Diamonds20")]
    public void OffersAreNearToWhatWasPaidBefore(float paid, string offered)
    {
        tables.Add<EntityStoreInfo>("Config/Store/StoreInfo_GooglePlay",
            "ProductId|Position|PriceUSD",
            "Tickets|4|450",
            "Diamonds20|5|399",
            "Diamonds55|5|499",
            "Diamonds700|5|4999",
            "Diamonds800|5|4999");
        Assert.Equal(offered, Config.GeStoreInfoByHistoryPayment(paid)!.ProductId);
    }

    [Fact]
    public void RowsThatExcludeEachOtherAreSettledAsTheirTablesSay()
    {
        tables.Add<EntityBonusPack>("Config/BonusPack/BonusPack", "ID|Icon", "7|first", "7|second");
        tables.Add<EntityActivityJigsawPiece>("Config/JigsawPuzzle/JigsawPiece",
            "PictureFileName|PositionIndex|JigsawIndex", "Fox|1|1", "Fox|1|2", "Owl|1|3", "Fox|2|4");
        tables.Add<EntityInviteFriendsProgress>("Config/InviteFriends/InviteFriendsProgress", "ID|Progress|Enabled", "1|5|true", "2|50|false");
        tables.Add<EntityUserImage>("Config/UserImage/UserImage_Model", "ID|Part", "beret|AccessoryHead", "cape|AppearanceBody", "quay|Background");
        tables.Add<EntityPackage>("Config/Package/Package_Disposable", "ProductId|ProductIdGP|Order", "welcome|shop.a|4", "later|shop.b|9");
        tables.Add<EntityPackage>("Config/Package/Package_Activity", "ProductId|ProductIdGP", "event|shop.a");

        Assert.Equal("first", Config.GetBonusPack(7)!.Icon);
        Assert.Equal(["[DataEntityManager] BonusPack ID 7 is not unique!"], world.Faults);
        Assert.Equal([1, 4], Config.GetPuzzlePieces("Fox").Select(piece => piece.JigsawIndex));
        Assert.Equal(5, Config.ProgressMax);
        Assert.Equal("beret", Assert.Single(Config.GetUserImageInfoList(UserImagePart.AccessoryHead)!).ID);
        Assert.Null(Config.GetUserImageInfoList(UserImagePart.AppearanceBody));
        Assert.Null(Config.GetUserImageInfo(UserImagePart.Background, "quay"));
        Assert.Equal("welcome", Config.GetPackageByProductID("shop.a")!.ProductId);
        Assert.Equal(9, Config.disposablePackageMaxOrder);

        tables.Add<EntityPackage>("Config/Package/Package_Disposable", "ProductId|Order", "welcome|4");
        Config.Reload();
        Assert.Equal(4, Config.disposablePackageMaxOrder);
    }

    [Theory]
    [InlineData("20240301120000", 2024, 3, 1, 12, null)]
    [InlineData("202403011200009", 2024, 3, 1, 12, "[TransTime] time string is illegal!")]
    [InlineData("20241301120000", 0, 0, 0, 0, "year2024 month13 day1 hour12 minute0 second0")]
    [InlineData("2024", 0, 0, 0, 0, "[TransTime] time string is illegal!")]
    public void EventsBeginByTheDevicesClock(string text, int year, int month, int day, int hour, string? fault)
    {
        var expected = year == 0 ? 0 : new DateTimeOffset(new DateTime(year, month, day, hour, 0, 0, DateTimeKind.Local)).ToUnixTimeSeconds();
        Assert.Equal(expected, Config.TransTime(text));
        Assert.Equal(fault, world.Faults.FirstOrDefault());
    }

    [Fact]
    public void AnAvatarsItemKnowsWhenItsEventRuns()
    {
        PlayerDataManager.Instance.InitReadingLicenseModel(new ReadingLicenseModel { StartTime = 5000, EndTime = 9000 });
        tables.Add<EntityActivityKeyFree>("Config/Activities/ActivityKeyFree", "ActivityID|StartTime|EndTime", "week|20240301000000|20240302000000");
        var (start, end) = Config.GetActivityDuration(new() { ActivityID = "week", ActivityType = "KeyFree" });
        Assert.Equal(86400, end - start);
        Assert.Equal((5, 9), Config.GetActivityDuration(new() { ActivityID = "season", ActivityType = "ReadingReward" }));
        Assert.Empty(world.Faults);
        Assert.Equal((0, 0), Config.GetActivityDuration(new() { ActivityID = "gone", ActivityType = "KeyFree" }));
        Assert.Equal((0, 0), Config.GetActivityDuration(new() { ActivityID = "week", ActivityType = "Nothing" }));
        Assert.Equal(["[GetActivityDuration] GetActivityKeyFree gone is null!", "[GetActivityDuration] Activity Nothing - week is illegal!"], world.Faults);
    }

    [Fact]
    public void TheSeasonsLevelsAreLoadedOncePerSeason()
    {
        tables.Add<EntityReadingReward>("Config/ReadingReward/ReadingReward_Config3", "LevelID", "1", "2");
        PlayerDataManager.Instance.InitReadingLicenseModel(new ReadingLicenseModel { BonusPlan = 3 });
        Assert.Equal(2, Config.LoadReadingRewards().Count);
        tables.Add<EntityReadingReward>("Config/ReadingReward/ReadingReward_Config3", "LevelID");
        Assert.Equal(2, Config.LoadReadingRewards().Count);
    }
}
