using System.Collections.Concurrent;
using System.Reflection;

namespace Fablet.Engine;

/// <summary>The classes that templates and data files name: components and the records that are assets of their own. Any thread may ask.</summary>
public static class ComponentTypes
{
    private static readonly HashSet<Assembly> Assemblies = [];
    private static readonly ConcurrentDictionary<string, Type> ByName = new();

    static ComponentTypes() => Add(typeof(Component).Assembly);

    /// <summary>The game's own assemblies, once at start. Whoever comes second waits for the first.</summary>
    public static void Add(Assembly assembly)
    {
        lock (Assemblies)
        {
            if (!Assemblies.Add(assembly))
                return;
            foreach (var type in assembly.GetTypes())
                if (type.IsAssignableTo(typeof(EngineObject)) && !type.IsAbstract && !type.IsGenericTypeDefinition)
                {
                    ByName.TryAdd(type.Name, type);
                    ByName.TryAdd(type.FullName!, type);
                }
        }
    }

    /// <summary>By class name; the full one where two features share it.</summary>
    public static Type? Find(string name) => ByName.GetValueOrDefault(name) is { } type && type.IsAssignableTo(typeof(Component)) ? type : null;

    /// <summary>The class of a settings record or a table.</summary>
    public static Type? FindAsset(string name) => ByName.GetValueOrDefault(name) is { } type && !type.IsAssignableTo(typeof(Component)) ? type : null;
}
