using Xunit.Sdk;
using Xunit.v3;

namespace Fablet.GameTests;

/// <summary>Several processes can share the tests: a method belongs to the one that first notes it in their common folder.</summary>
public sealed class SharedTests : ITestCaseOrderer
{
    private static readonly string? Folder = Environment.GetEnvironmentVariable("SHARED_TESTS");

    /// <summary>Asked once a method, when its turn comes.</summary>
    public IReadOnlyCollection<T> OrderTestCases<T>(IReadOnlyCollection<T> testCases) where T : notnull, ITestCase =>
        Folder is null || testCases.Count == 0 || IsFirst(Path.Combine(Folder, testCases.First().TestMethod!.UniqueID)) ? testCases : [];

    private static bool IsFirst(string note)
    {
        try
        {
            new FileStream(note, FileMode.CreateNew).Dispose();
            return true;
        }
        catch (IOException)
        {
            return false;
        }
    }
}
