using System.Globalization;
using System.Runtime.CompilerServices;
using Xunit.Sdk;
using Xunit.v3;

// There is one engine per process, so its tests take turns.
[assembly: Parallelization(Mode = ParallelMode.None)]

internal static class AssemblySetup
{
    /// <summary>As the program does: the tests say the same in every country.</summary>
    [ModuleInitializer]
    internal static void WriteNumbersAsTheProgramDoes() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
}
