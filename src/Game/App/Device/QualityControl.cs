using Quorvel.Scene;

namespace Quorvel;

/// <summary>Another quality holds from now on.</summary>
public sealed class QualityLevelChangeEvent : TamberGameEvent
{
    private static readonly QualityLevelChangeEvent Instance = new();

    private QualityLevelChangeEvent() { }

    public QualityControl.EQualityLevel QualityLevel { get; private set; } = QualityControl.EQualityLevel.Unknown;

    /// <summary>The same event every time.</summary>
    public static QualityLevelChangeEvent GetInstance(QualityControl.EQualityLevel level)
    {
        Instance.QualityLevel = level;
        return Instance;
    }
}

/// <summary>Draws more plainly where the game runs slowly, and remembers that level for the next start.</summary>
public sealed class QualityControl : Singleton<QualityControl>
{
    private const string QualityLevelSettingKey = "QUALITY_LEVEL_SETTING_KEY";
    private const int ReportsNeeded = 50;

    private int expectedQualityLevel = -1;
    private bool evaluateQualityLevel = true;

    public enum EQualityLevel
    {
        Unknown = -1,
        VeryLow,
        Low,
        Medium,
        High,
        VeryHigh,
        Ultra,
    }

    /// <summary>As chosen last; -1 before the first choice.</summary>
    public int QualityLevel => expectedQualityLevel;

    /// <summary>For a new scene, from the best level down.</summary>
    public void ReEvaluateQualityLevel()
    {
        evaluateQualityLevel = true;
        Screen.QualityLevel = (int)EQualityLevel.Medium;
    }

    /// <summary>A tester's choice, which holds until the next scene, however fast this one runs.</summary>
    public void Choose(int level)
    {
        evaluateQualityLevel = false;
        Screen.QualityLevel = level;
    }

    protected override void OnStart()
    {
        var saved = Preferences.GetInt(QualityLevelSettingKey, -1);
        if (saved < 0)
            return;
        Screen.QualityLevel = saved;
        evaluateQualityLevel = false;
    }

    protected override void OnUpdate()
    {
        if (!evaluateQualityLevel || BaseOrvaneScene.AvgFPS < 1 || BaseOrvaneScene.AvgFrameCount < ReportsNeeded)
            return;
        var (level, average) = (Screen.QualityLevel, BaseOrvaneScene.AvgFPS);
        expectedQualityLevel = level >= 2 && average >= 50 ? 2
            : level >= 2 && average >= 30 ? 1
            : level >= 1 && average < 30 ? 0
            : expectedQualityLevel;
        if (expectedQualityLevel < 0 || expectedQualityLevel == level)
            return;
        Screen.QualityLevel = expectedQualityLevel;
        Preferences.SetInt(QualityLevelSettingKey, expectedQualityLevel);
        Preferences.Save();
        TamberEventManager.Raise(QualityLevelChangeEvent.GetInstance((EQualityLevel)expectedQualityLevel));
        evaluateQualityLevel = false;
    }
}
