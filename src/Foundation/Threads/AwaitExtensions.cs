using System.Runtime.CompilerServices;

namespace Quorvel;

public static class AwaitExtensions
{
    /// <summary>Lets a time span be awaited: <c>await TimeSpan.FromSeconds(2)</c>.</summary>
    public static TaskAwaiter GetAwaiter(this TimeSpan timeSpan) => Task.Delay(timeSpan).GetAwaiter();
}
