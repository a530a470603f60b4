using System.Globalization;
using Quorvel;

/// <summary>"*AddTweet Anna (Picture beach|Tag post_beach): Finally!" A picture or video can cost something to unlock.</summary>
public sealed class LineAddTweet : FeedLine
{
    private static readonly string[] Currencies = [CommandConstants.DIAMOND, CommandConstants.TICKET, CommandConstants.COIN];

    public SendImageType _sendImageType;

    /// <summary>The picture or video; empty without one.</summary>
    public string _fileName = "";

    public int _costAmount;

    /// <summary>Empty when it costs nothing.</summary>
    public string _costType = "";

    public string _mode = "";

    /// <summary>What the name of the picture depends on, and of which characters.</summary>
    public CrossType _imageType;

    public string _imageName = "", _imageName2 = "";

    /// <summary>Under it an unlocked picture is remembered.</summary>
    public string _tag = "";

    public override LineType Type => LineType.AddTweet;

    protected override string MessagePrefix => "TWEET_MESSAGE";

    protected override string DisplayNamePrefix => "TWEET_DISPLAYNAME";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var tweet = (FabletGrammar.Ladd_tweetContext)node;
        Read(tweet.add_tweet().GetText(), tweet.name().GetText(), tweet.add_tweet_params()?.GetText(), tweet.dialogue().GetText());
        if (_tag == "")
        {
            LogUtil.Error("[LineAddTweet]Tag is null");
            _tag = $"AddTweet_{_characterName}_{TextLineCount}";
        }
    }

    public override void Execute() => DisplayManager.DisplayTweet(this);

    public override void PrepareResource() => DisplayManager.InstantDisplayTweet(this);

    protected override void ReadParams()
    {
        base.ReadParams();
        _sendImageType = Params.ContainsKey(CommandConstants.VIDEO) ? SendImageType.Video : SendImageType.Picture;
        _fileName = Param(_sendImageType == SendImageType.Video ? CommandConstants.VIDEO : CommandConstants.PICTURE);
        if (Params.TryGetValue(CommandConstants.COST, out var cost) && !ReadCost(cost))
            return;
        _mode = Param(CommandConstants.MODE);
        _ = ANTLRUtility.TryParseCrossType(Param(CommandConstants.TYPE), out _imageType);
        _imageName = Param(CommandConstants.NAME);
        _imageName2 = Param(CommandConstants.SECONDNAME);
        ReadCounts();
        _tag = Param(CommandConstants.TAG);
    }

    protected override string WriteParam(string name, string value) =>
        name == CommandConstants.COST && _costType != "" ? $"{_costType} {_costAmount}" : value;

    private bool ReadCost(string cost)
    {
        // Blanks are gone by now: "Diamond5".
        if (Array.Find(Currencies, currency => cost.StartsWith(currency, StringComparison.Ordinal)) is not { } type
            || !int.TryParse(cost[type.Length..], CultureInfo.InvariantCulture, out var amount))
        {
            LogUtil.Error("[SendImage] error cost type!! " + cost);
            return false;
        }
        (_costType, _costAmount) = (type, amount);
        return true;
    }
}
