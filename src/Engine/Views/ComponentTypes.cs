using System.Reflection;

namespace Fablet.Engine;

/// <summary>Component classes by the names that templates use.</summary>
public static class ComponentTypes
{
    private static readonly HashSet<Assembly> Assemblies = [];
    private static readonly Dictionary<string, Type> ByName = [];

    static ComponentTypes() => Add(typeof(Component).Assembly);

    /// <summary>The game's own assemblies, once at start.</summary>
    public static void Add(Assembly assembly)
    {
        if (!Assemblies.Add(assembly))
            return;
        foreach (var type in assembly.GetTypes())
            if (type.IsAssignableTo(typeof(Component)) && !type.IsAbstract && !type.IsGenericTypeDefinition)
            {
                ByName.TryAdd(type.Name, type);
                ByName.TryAdd(type.FullName!, type);
            }
    }

    /// <summary>By class name; the full one where two features share it.</summary>
    public static Type? Find(string name) => ByName.GetValueOrDefault(name);
}
