namespace Quorvel;

/// <summary>Timings, curves and sizes that the whole game shares. Durations in seconds, sizes in world units.</summary>
public sealed class GlobalSettings : TuningAsset<GlobalSettings>
{
    /// <summary>Width of the part of a background that the reader sees at once.</summary>
    [Field] public float screenSize;

    [Field] public float screenHeight;

    /// <summary>The dialogue box waits so long before it begins the text effects of a line.</summary>
    [Field("emotionSwitchTime")] public float EmotionSwitchDelay;

    [Field] public float emotionSwitchDuration;
    [Field] public Curve? emotionSwitchCurve;
    [Field] public float characterDisplayOffsetY;
    [Field] public float delayPlayChoiceAnimation;
    [Field] public float charEnterExitDistance;
    [Field] public int flyItemBezierCount;
    [Field] public float flyItemTime;
    [Field] public Curve? flyItemCurve;
    [Field] public float effectOutTime;
    [Field("generalButtonDown")] public Curve? GenaralButtonDown;
    [Field("generalButtonUp")] public Curve? GenaralButtonUp;
    [Field] public float normalButtonPressScale = 0.95f;
    [Field] public float cubeButtonPressScale = 0.95f;
    [Field] public float circleButtonPressScale = 0.95f;

    /// <summary>A pattern: the character parts whose colours follow each other.</summary>
    [Field] public string samplesToMatchColour = "";

    [Field] public string faceBookPageLink = "";
    [Field] public string faceBookGroupLink = "";
    [Field("instagramUrl")] public string InstagramUrl = "";
    [Field("iOSAPPID")] public string IOSAPPID = "";

    /// <summary>Of a picture in feedback, in megabytes.</summary>
    [Field] public float imageUploadSizeMax;

    /// <summary>Days from today on which comments that are known already show again: below 0, since they are from the past.</summary>
    [Field] public int newCommentLimitDay;

    [Field] public int piggyBankFlyBezierCount;
    [Field] public float piggyBankFlyTime;
    [Field] public Curve? piggyBankFlyCurve;
}
