/*
 * Sends the player's profile properties, either a whole group at once or one value at a time. The
 * group getters build a new dictionary from the player data on each read, and they nest: the user
 * group contains the book group, which contains the item group. Groups leave through
 * UpdateProfiles and single values through Update, both of which hand over to AnalyticsHelper.
 * Since an update replaces what is stored, texts that may be unknown mostly pass through AddKnown,
 * which leaves the key out instead of sending an empty value.
 */
using System.Globalization;
using Quorvel.UserData;
using static Quorvel.Analytics.EProperty;

namespace Quorvel.Analytics;

// What the analytics service keeps of a player. Every update replaces what was there.
public static partial class AnalyticsUtility
{
    /// <summary>
    /// Keys that UpdateConversionData looks up in the conversion data. They must match the incoming
    /// spelling exactly; only the channel key has the "af_" prefix.
    /// </summary>
    private const string KEY_AF_AD_GROUP = "adgroup", KEY_AF_AD_SET = "adset", KEY_AF_CHANNEL = "af_channel", KEY_AF_CAMPAIGN = "campaign";

    /// <summary>
    /// Only the device id has a fallback; when it is missing, "Default" is sent.
    /// </summary>
    private static Dictionary<EProperty, object?> AppPropertiesDict => new()
    {
        [user_channel] = AnalyticsData.Channel,
        [deviceid] = MissingIsDefault(AnalyticsData.DeviceId),
        [game_version] = AnalyticsData.GameVersion,
    };

    /// <summary>
    /// The running totals are clamped to the int range: 3,000,000,000 would go out as 2,147,483,647
    /// instead of wrapping to a negative number. The balances are sent as they are, and the group
    /// as its enum number.
    /// </summary>
    private static Dictionary<EProperty, object?> ItemPropertiesDict => new()
    {
        [current_unicoins] = Player.Coin,
        [current_diamonds] = Player.Diamond,
        [total_cost_diamonds] = int.CreateSaturating(Player.TotalCostDiamonds),
        [total_cost_unicoins] = int.CreateSaturating(Player.TotalCostCoins),
        [total_cost_tickets] = int.CreateSaturating(Player.TotalCostTickets),
        [total_get_diamonds] = int.CreateSaturating(Player.TotalGetDiamonds),
        [total_get_unicoins] = int.CreateSaturating(Player.TotalGetCoins),
        [pay_diamonds] = Player.PayDiamond,
        [free_diamonds] = Player.FreeDiamond,
        [usergroup] = (int)Player.Grouping,
    };

    /// <summary>
    /// The item entries are merged over the two book entries. The two sets share no key, so the
    /// order of merging has no effect now; on a shared key the item value would win.
    /// </summary>
    private static Dictionary<EProperty, object?> BookPropertiesDict => AddOrReplace(new()
    {
        [user_books] = Player.VisitedStories.Count,
        [total_chapters] = Player.TotalCompleteChapterCount(),
    }, ItemPropertiesDict);

    /// <summary>
    /// The widest group: sending it also sends everything in the item and book groups.
    /// </summary>
    private static Dictionary<EProperty, object?> UserPropertiesDict
    {
        get
        {
            // The getter returns a new dictionary on each read, so adding to it here changes
            // nothing that others hold.
            var map = BookPropertiesDict;
            // Sent as the text "True" or "False", not as 1 or 0 like the flags below.
            // UpdateNotificationProperty uses the same form, and the two must stay alike.
            map[notification] = UserDataManager.Instance.IsNotificationOn.ToString();
            // An account that isn't linked is left out, so that an empty id doesn't replace one
            // stored earlier.
            AddKnown(map, facebookID, Player.GetFacebookId());
            AddKnown(map, googleid, Player.GetGoogleId());
            AddKnown(map, iTunesid, Player.GetAppleId());
            // The invariant culture keeps the id's text independent of the device's regional
            // settings.
            map[GameID] = Player.UserId.ToString(CultureInfo.InvariantCulture);
            map[vip] = Flag(Player.IsInSubscription);
            // Without a valid player these three keys are absent from the update, so no blank
            // values are sent for them.
            if (Player.IsValid())
            {
                map[first_vip] = Player.FirstSubscriptionTime;
                map[diamond_card] = Flag(Player.IsDiamondCardActive);
                map[total_diamond_card] = Player.TotalDiamondCardTimes;
            }
            // No tier is sent as 0, which can't be told apart from a tier that is 0.
            map[Ads_id] = Player.UserTier ?? 0;
            return map;
        }
    }

    private static Dictionary<EProperty, object?> LoginPropertiesDict => new()
    {
        [first_login] = Player.FirstLoginTime,
        [last_login] = Player.LastLoginTime,
        [total_login_days] = Player.TotalLoginDays,
        [dailylogin_times] = Player.DailyLoginTimes,
    };

    /// <summary>
    /// Amounts are kept in cents and sent in whole units with a fraction. The average is guarded
    /// against division by zero: no payments give 0, while 1500 cents in 3 payments give 500 cents,
    /// sent as 5.
    /// </summary>
    private static Dictionary<EProperty, object?> PurchasePropertiesDict => new()
    {
        [last_pay_time] = Player.LatestPaidTime,
        [avg_pay] = Player.TotalPayTimes == 0 ? 0 : Player.TotalPayAmount / Player.TotalPayTimes / CentsPerUnit,
        [first_pay] = Player.FirstPayAmount / CentsPerUnit,
        [first_pay_time] = Player.FirstPayTime,
        [max_daily_pay] = Player.DailyMaxPayAmount / CentsPerUnit,
        [max_single_pay] = Player.MaxSinglePayAmount / CentsPerUnit,
        [total_pay] = Player.TotalPayAmount / CentsPerUnit,
        [total_pay_days] = Player.TotalPayDays,
        [total_pay_times] = Player.TotalPayTimes,
    };

    public static void UpdateAppProperties() => UpdateProfiles(AppPropertiesDict);

    public static void UpdateUserItemProperties() => UpdateProfiles(ItemPropertiesDict);

    /// <summary>
    /// Sends the item properties too, since the book group includes them.
    /// </summary>
    public static void UpdateBookProperties() => UpdateProfiles(BookPropertiesDict);

    public static void UpdateUserProperties() => UpdateProfiles(UserPropertiesDict);

    public static void UpdateUserLoginProperties() => UpdateProfiles(LoginPropertiesDict);

    public static void UpdatePaymentProperties() => UpdateProfiles(PurchasePropertiesDict);

    /// <summary>
    /// StoryChoice calls this after its event, so the profile follows the latest reported choice.
    /// </summary>
    public static void UpdateLastChoiceProperty(string choiceName) => Update(last_choicename, choiceName);

    public static void UpdateInviteProperty() => Update(invite_id, Player.Inviter);

    /// <param name="time">Whole minutes until the subscription ends.</param>
    public static void UpdateVerifySubscriptionTime(int time) => Update(vip_next_verify, time);

    public static void UpdateNewPlayerTestId(int testId) => Update(newplayer_test, testId);

    /// <summary>
    /// Sends the enum's name, so renaming a member changes the reported value.
    /// </summary>
    public static void UpdatePairingProperty() => Update(pairing, Player.Pairing.ToString());

    public static void UpdateResVersionProperty() => Update(res_version, AnalyticsData.ResVersion);

    /// <summary>The group in which a new player tries the first choice of stories.</summary>
    public static void UpdateABTestProperty(int abTestProperty) => Update(abtest_id, abTestProperty);

    public static void UpdateNotificationProperty() => Update(notification, UserDataManager.Instance.IsNotificationOn.ToString());

    /// <summary>
    /// Sends the flag and the first subscription time as two separate updates. When the
    /// subscription isn't active, the flag goes out as 0 and the time is still sent.
    /// </summary>
    public static void UpdateVIPProperty()
    {
        Update(vip, Flag(Player.IsInSubscription));
        Update(first_vip, Player.FirstSubscriptionTime);
    }

    /// <summary>
    /// Sends the same two values as the user group, but without its check for a valid player.
    /// </summary>
    public static void UpdateDiamondCardProperty()
    {
        Update(diamond_card, Flag(Player.IsDiamondCardActive));
        Update(total_diamond_card, Player.TotalDiamondCardTimes);
    }

    /// <summary>
    /// An empty name is logged and not sent, so the last story already stored isn't overwritten.
    /// </summary>
    public static void UpdateLastStoryProperty(string? lastStory)
    {
        if (string.IsNullOrEmpty(lastStory))
            LogUtil.Error(LogTag + " UpdateLastStoryProperty `lastStory` should not be NULL or Empty here!");
        else
            Update(last_Readbook, lastStory);
    }

    /// <summary>Seconds on an average login day.</summary>
    public static void UpdatedDayReadtimeProperty() =>
        Update(day_readtime, Player.TotalLoginDays == 0 ? 0 : int.CreateSaturating(Player.TotalReadDuration / Player.TotalLoginDays));

    public static void UpdatedNewPlayerChooseTagProperty(string tag) => Update(NewPlayerChoose_Tag, tag);

    /// <summary>
    /// The flag tells whether the reading reward is the advanced one; the level is sent in either
    /// case.
    /// </summary>
    public static void UpdateReadingLisenceProperty()
    {
        Update(readinglisence, Flag(Player.ReadingRewardIsAdvanced));
        Update(lisencelevel, Player.ReadingRewardLevel);
    }

    public static void UpdateAdsABTestProperty() => Update(AdsABTest, AdvertisementManager.AdvertisementScheme);

    /// <summary>Which variant of the covers this device shows.</summary>
    public static void UpdatePosterABTestProperty() => Update(PosterABTest, Assets.CardsConfig.Instance.CaseId);

    /// <summary>
    /// The work is done before the method returns, and the task is already complete. An exception
    /// therefore reaches the caller at the call itself, not through the task.
    /// </summary>
    public static Task UpdateAdvertisingIdentifierAsync()
    {
        UpdateAdvertisingIdentifier();
        return Task.CompletedTask;
    }

    /// <summary>
    /// With a null or empty address the map stays empty, but UpdateProfiles is still called.
    /// </summary>
    public static void UpdateLatestFeedbackEmail(string? address)
    {
        Dictionary<EProperty, object?> map = [];
        AddKnown(map, email, address);
        UpdateProfiles(map);
    }

    /// <summary>The campaign that the player came by.</summary>
    public static void UpdateAdjustInfoProperty(Attribution attribution)
    {
        // The four parts are judged one by one, so a known network is sent even when the campaign
        // is missing.
        Dictionary<EProperty, object?> map = [];
        AddKnown(map, attribution_network, attribution.Network);
        AddKnown(map, attribution_campaign, attribution.Campaign);
        AddKnown(map, attribution_adgroup, attribution.Adgroup);
        AddKnown(map, attribution_creative, attribution.Creative);
        UpdateProfiles(map);
    }

    /// <summary>
    /// Accepts null: the lookups then give null, the map stays empty, and the advertising id is
    /// still refreshed at the end.
    /// </summary>
    public static void UpdateConversionData(Dictionary<string, object?>? conversionData)
    {
        Dictionary<EProperty, object?> map = [];
        AddKnown(map, adgroup, Text(KEY_AF_AD_GROUP));
        AddKnown(map, adset, Text(KEY_AF_AD_SET));
        AddKnown(map, af_chanel, Text(KEY_AF_CHANNEL));
        AddKnown(map, campaign, Text(KEY_AF_CAMPAIGN));
        UpdateProfiles(map);
        UpdateAdvertisingIdentifier();

        // A missing key and a value that isn't a string both become null here, and AddKnown then
        // skips them.
        string? Text(string key) => conversionData?.GetValueOrDefault(key) as string;
    }

    /// <summary>
    /// A missing id is sent as "Default" and so replaces the stored one, unlike the values that go
    /// through AddKnown.
    /// </summary>
    private static void UpdateAdvertisingIdentifier() => UpdateProfiles(new() { [advertise_id] = MissingIsDefault(DeviceUtil.GetAndroidAdvertiserId()) });

    private static void UpdateProfiles(Dictionary<EProperty, object?> properties) => AnalyticsHelper.UpdateUserProfiles(properties);

    private static void Update(EProperty property, object? value) => AnalyticsHelper.UpdateUserProfile(property, value);

    /// <summary>
    /// Changes dict itself and returns the same instance, so pass one that nobody else holds. On a
    /// shared key newDict wins.
    /// </summary>
    private static Dictionary<EProperty, object?> AddOrReplace(Dictionary<EProperty, object?> dict, Dictionary<EProperty, object?> newDict)
    {
        foreach (var (key, value) in newDict)
            dict[key] = value;
        return dict;
    }

    private static void AddKnown(Dictionary<EProperty, object?> map, EProperty property, string? text)
    {
        if (!string.IsNullOrEmpty(text))
            map[property] = text;
    }

    /// <summary>
    /// Profile flags are sent as the numbers 1 and 0.
    /// </summary>
    private static int Flag(bool flag) => flag ? 1 : 0;
}
