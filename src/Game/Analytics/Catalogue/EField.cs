namespace Quorvel.Analytics;

/// <summary>What an event carries. The numbered ones mean something else in each event.</summary>
public enum EField
{
    channel,
    mode,
    version,
    res_version,
    readbooks,
    chapter,
    unicoin,
    diamond,
    ticket,
    totallogindays,
    payamount,
    pay_diamond,
    free_diamond,
    SessionID,
    StorySessionID,
    vipstate,
    language,

    str0,
    str1,
    str2,
    str3,
    str4,
    str5,
    str6,

    int0,
    int1,
    int2,
    int3,
    int4,
    int5,
    int6,
    int7,
    int8,
    int9,
    int10,
    int11,
    int101,
    int102,

    double0,
    double1,
    double2,
    double3,

    str7,
    str8,
}
