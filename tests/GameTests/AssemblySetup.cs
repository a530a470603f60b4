using Fablet.GameTests;
using Xunit.Sdk;
using Xunit.v3;

// There is one engine per process, so its tests take turns.
[assembly: Parallelization(Mode = ParallelMode.None)]
[assembly: TestCaseOrderer(typeof(SharedTests))]
