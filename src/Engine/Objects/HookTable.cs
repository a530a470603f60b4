/*
 * Works out by reflection which of three hooks a component class overrides and keeps the answer
 * per type, so later components of the class only look it up.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Fablet.Engine;

[Flags]
internal enum HookFlags : byte
{
    None = 0,
    Update = 1,
    LateUpdate = 2,
    ParentChanged = 4,
}

/// <summary>Which frame hooks a component class overrides, so that the frame only visits those that do something.</summary>
internal static class HookTable
{
    private static readonly ConcurrentDictionary<Type, HookFlags> Known = new();

    public static HookFlags Of(Type type) => Known.GetOrAdd(type, static type =>
        (Overrides(type, nameof(Component.OnUpdate)) ? HookFlags.Update : 0)
        | (Overrides(type, nameof(Component.OnLateUpdate)) ? HookFlags.LateUpdate : 0)
        | (Overrides(type, nameof(Component.OnParentChanged)) ? HookFlags.ParentChanged : 0));

    /// <summary>
    /// GetMethod returns the most derived version, so an override in a class between this one and
    /// Component counts too.
    /// </summary>
    private static bool Overrides(Type type, string hook) =>
        type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public, Type.EmptyTypes)!
            .DeclaringType != typeof(Component);
}
