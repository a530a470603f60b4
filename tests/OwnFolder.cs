using System.Runtime.CompilerServices;
using Fablet.Engine;

namespace Fablet.Tests;

internal static class OwnFolder
{
    /// <summary>Tests neither find nor leave anything in the game of whoever runs them.</summary>
    [ModuleInitializer]
    internal static void Choose()
    {
        var folder = Storage.PersistentFolder = Path.Combine(Path.GetTempPath(), "fablet-tests-" + Path.GetRandomFileName());
        AppDomain.CurrentDomain.ProcessExit += (_, _) =>
        {
            try
            {
                Directory.Delete(folder, recursive: true);
            }
            catch (IOException)
            {
                // Nobody has written there, or somebody still does.
            }
        };
    }
}
