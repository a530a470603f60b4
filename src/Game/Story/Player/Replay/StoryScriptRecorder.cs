using System.Globalization;
using System.Text;
using Quorvel;
using Quorvel.CoreUtil;

/// <summary>
/// Writes down which nodes a chapter ran and at which count, when it was read and when it was silently replayed. Both must agree, since the
/// count is all that a save file knows of the reader's place. Developers print the lists and have them compared.
/// </summary>
public sealed class StoryScriptRecorder : SimpleSingleton<StoryScriptRecorder>
{
    private const string LogTag = "[StoryScriptRecorder]";
    private const string FastCompleteFileNamePre = "ExecuteFastComplete";
    private const string ExecuteNormalFileNamePre = "ExecuteNormal";

    private readonly List<LineInfo> fastCompleteExecuteLine = [];
    private readonly List<LineInfo> executeLine = [];

    /// <summary>Comparisons are collected in one file.</summary>
    public bool IsInAutoTest { get; set; }

    public string AutoTestAnalysisResultsFileName { get; private set; } = "AnalysisResults.txt";

    /// <summary>The last replay, with the node at which reading went on.</summary>
    public IReadOnlyList<LineInfo> FastCompleted => fastCompleteExecuteLine;

    /// <summary>Everything since the last replay began, what was replayed included.</summary>
    public IReadOnlyList<LineInfo> Executed => executeLine;

    /// <summary>A replay begins.</summary>
    public void Clear()
    {
        fastCompleteExecuteLine.Clear();
        executeLine.Clear();
    }

    public void AddFastOutput(LineType lineType, int line, string extroMessage = "")
    {
        fastCompleteExecuteLine.Add(new LineInfo(lineType, line, extroMessage));
        AddExecuteOutput(lineType, line, extroMessage);
    }

    public void AddExecuteOutput(LineType lineType, int line, string extroMessage = "") => executeLine.Add(new LineInfo(lineType, line, extroMessage));

    /// <summary>Reading goes on at this node.</summary>
    public void AddFastFinishLine(LineComponent? finishLine, int line)
    {
        if (finishLine is null)
            return;
        fastCompleteExecuteLine.Add(Finish(finishLine, line));
        AddExecuteFinishLine(finishLine, line);
    }

    public void AddExecuteFinishLine(LineComponent? finishLine, int line)
    {
        if (finishLine is not null)
            executeLine.Add(Finish(finishLine, line));
    }

    /// <param name="fast">The last replay; else the whole reading.</param>
    public void PrintBuilder(bool fast)
    {
        var name = GetOutputFileName(fast);
        LogUtil.Warning($"{LogTag} Print {name}");
        FileWriteAllText(name, GetStringBuilder(fast).ToString());
        if (fast)
            TryAnalytics();
    }

    // What is printed, and where. All files lie in the game's own folder.

    public StringBuilder GetStringBuilder(bool fast)
    {
        var text = new StringBuilder("LineType, ExecutePoint, ExtroMessage\n");
        foreach (var entry in LinesOf(fast))
            text.Append(CultureInfo.InvariantCulture, $"{entry._type}, {entry._line}, {entry._extroMessage}\n");
        return text;
    }

    public string GetOutputFileName(bool fast) => FileName(fast ? FastCompleteFileNamePre : ExecuteNormalFileNamePre, GetFinishLine(fast));

    /// <summary>The count at the last node; 0 before the first.</summary>
    public int GetFinishLine(bool fast) => LinesOf(fast) is [.., var last] ? last._line : 0;

    /// <summary>The reading that ended where the last replay did.</summary>
    public string GetAnalyticsCompareFileName() => FileName(ExecuteNormalFileNamePre, GetFinishLine(fast: true));

    /// <summary>Compares the last replay with the reading that ended at the same count.</summary>
    /// <returns>True when they differ.</returns>
    public bool TryAnalytics()
    {
        if (!StoryCheat.NeedScriptRecorderAnalytics)
            return false;
        var source = GetAnalyticsCompareFileName();
        var earlier = ReadCSVLineInfo(source);
        if (earlier.Count == 0)
            return false;

        var report = Compare(source, earlier);
        if (report == "")
        {
            SavemessageToAutoTestAnalysisResult($"[{source}] CompareOver No Error\n");
            return false;
        }
        FileWriteAllText(source + "_Compare", report);
        SavemessageToAutoTestAnalysisResult($"[{source}] {report}\n");
        LogUtil.Error($"{LogTag} CompareError File {source}_Compare \n{report}");
        return true;
    }

    public void CreatAutoTestAnalysisResultsFile()
    {
        AutoTestAnalysisResultsFileName = $"{TimeUtil.GetSecondsFromEpoch(TimeUtil.Now)}_AnalysisResults.txt";
        FileCreate(AutoTestAnalysisResultsFileName);
    }

    public void SavemessageToAutoTestAnalysisResult(string message)
    {
        if (IsInAutoTest)
            FileAppendAllText(AutoTestAnalysisResultsFileName, message);
    }

    /// <summary>Empty without the file. Lines that tell of no node are passed over.</summary>
    public static List<LineInfo> ReadCSVLineInfo(string fileName)
    {
        var lines = new List<LineInfo>();
        foreach (var text in FileReadAllLines(fileName))
            if (text.Split(',', StringSplitOptions.TrimEntries) is [var type, var count, .. var rest]
                && Enum.TryParse<LineType>(type, out var lineType) && int.TryParse(count, CultureInfo.InvariantCulture, out var line))
                lines.Add(new LineInfo(lineType, line, rest.FirstOrDefault() ?? ""));
        return lines;
    }

    // A full disk costs only the record.

    public static bool FileExists(string fileName) => File.Exists(PathOf(fileName));

    public static void FileCreate(string fileName) => FileAppendAllText(fileName, "");

    public static void FileWriteAllText(string fileName, string text) => Try(() => SafeFile.Replace(PathOf(fileName), text));

    public static void FileAppendAllText(string fileName, string text) => Try(() => File.AppendAllText(PathOf(fileName), text));

    /// <summary>Empty without the file.</summary>
    public static string[] FileReadAllLines(string fileName)
    {
        string[] lines = [];
        if (FileExists(fileName))
            Try(() => lines = File.ReadAllLines(PathOf(fileName)));
        return lines;
    }

    protected override bool IsOfPlayer => true;

    private List<LineInfo> LinesOf(bool fast) => fast ? fastCompleteExecuteLine : executeLine;

    private static LineInfo Finish(LineComponent node, int line) => new(node.Type, line, node.Type.ToString());

    private static string FileName(string prefix, int line) => $"{prefix}_{StoryDirector.Instance.StoryCode}_{StoryDirector.Instance.ChapterIndex}_{line}.csv";

    private string Compare(string source, List<LineInfo> earlier)
    {
        var report = new StringBuilder();
        if (earlier.Count != fastCompleteExecuteLine.Count)
            report.Append($"AnalyticsCompare : fastCompleteExecuteLine {fastCompleteExecuteLine.Count}, {source} LineCount {earlier.Count} \n");
        for (var i = 0; i < fastCompleteExecuteLine.Count; i++)
        {
            var fast = fastCompleteExecuteLine[i];
            if (i >= earlier.Count)
                report.Append($"LackOfLine : fastCompleteLine  {fast._type}_{fast._line}, compareLine null\n");
            else if ((earlier[i]._type, earlier[i]._line) != (fast._type, fast._line))
                report.Append($"DifferentLine : fastCompleteLine {fast._type}_{fast._line}, compareLine {earlier[i]._type}_{earlier[i]._line}\n");
        }
        return report.ToString();
    }

    private static string PathOf(string fileName) => Path.Combine(Storage.PersistentFolder, fileName);

    private static void Try(Action work)
    {
        try { work(); }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException) { LogUtil.Error($"{LogTag} {fault.Message}"); }
    }

    /// <param name="_line">The count at which the node was met.</param>
    public readonly record struct LineInfo(LineType _type, int _line, string _extroMessage);
}
