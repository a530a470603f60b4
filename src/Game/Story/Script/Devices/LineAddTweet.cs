/// <summary>"*AddTweet Anna (Picture beach|Tag post_beach): Finally!" A picture or video can cost something to unlock.</summary>
public sealed class LineAddTweet : FeedLine
{
    public const string TWEET_MESSAGE_KEY_PREFIX = "TWEET_MESSAGE";
    public const string TWEET_DISPLAY_NAME_KEY_PREFIX = "TWEET_DISPLAYNAME";

    public SendImageType _sendImageType;

    /// <summary>The picture or video; empty without one.</summary>
    public string _fileName = "";

    public int _costAmount;

    /// <summary>Empty when the picture costs nothing.</summary>
    public string _costType = "";

    public string _mode = "";

    /// <summary>What the name of the picture depends on, and of which characters.</summary>
    public CrossType _imageType;

    public string _imageName = "", _imageName2 = "";

    /// <summary>An unlocked picture is remembered under this tag.</summary>
    public string _tag = "";

    public override LineType Type => LineType.AddTweet;

    protected override string MessagePrefix => TWEET_MESSAGE_KEY_PREFIX;

    protected override string DisplayNamePrefix => TWEET_DISPLAY_NAME_KEY_PREFIX;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var tweet = (FabletGrammar.Ladd_tweetContext)node;
        Read(tweet.add_tweet().GetText(), tweet.name().GetText(), tweet.add_tweet_params(), tweet.dialogue().GetText());
        if (_tag == "")
        {
            ScriptFaults.Report(this, "[LineAddTweet]Tag is null",
                "The post has no tag: add one to its parameters, as in \"Tag post_beach\".");
            _tag = $"AddTweet_{_characterName}_{TextLineCount}";
        }
    }

    public override void Execute() => DisplayManager.DisplayTweet(this);

    public override void PrepareResource() => DisplayManager.InstantDisplayTweet(this);

    protected override void ReadParams()
    {
        base.ReadParams();
        ANTLRUtility.CheckName<CrossType>(this, Param(CommandConstants.TYPE));
        ANTLRUtility.CheckSpelling(this, Param(CommandConstants.MODE), "NotClickable");
        _sendImageType = Params.ContainsKey(CommandConstants.VIDEO) ? SendImageType.Video : SendImageType.Picture;
        _fileName = Param(_sendImageType == SendImageType.Video ? CommandConstants.VIDEO : CommandConstants.PICTURE);
        if (Params.TryGetValue(CommandConstants.COST, out var cost) && !ANTLRUtility.TryReadPrice(this, cost, out _costType, out _costAmount))
            return;
        _mode = Param(CommandConstants.MODE);
        _imageType = ANTLRUtility.ReadCrossType(Params);
        _imageName = Param(CommandConstants.NAME);
        _imageName2 = Param(CommandConstants.SECONDNAME);
        ReadCounts();
        _tag = Param(CommandConstants.TAG);
    }

    protected override string WriteParam(string name, string value) =>
        name == CommandConstants.COST && _costType != "" ? $"{_costType} {_costAmount}" : value;
}
