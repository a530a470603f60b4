/*
 * Finds by reflection the members that carry FieldAttribute and lets others read and write them.
 * Of keeps one plan per class in a table that threads can share; a plan lists its members, finds
 * one by name and makes new instances. FieldMember hides whether a member is a field or a
 * property, and works out whether its value can be copied as it stands.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Fablet.Engine;

/// <summary>The members of a class that templates and data files may set, base classes first.</summary>
public sealed class FieldPlan
{
    private static readonly ConcurrentDictionary<Type, FieldPlan> Known = new();
    private readonly ConstructorInvoker? constructor;
    private readonly Dictionary<string, FieldMember> byName = [];

    private FieldPlan(Type type)
    {
        Type = type;
        var found = type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, Type.EmptyTypes);
        // A missing constructor is no error yet: only New throws, so the members of such a class
        // can still be read and set.
        constructor = found is null ? null : ConstructorInvoker.Create(found);

        // Each class is asked only for what it declares itself, which also reaches the private
        // members of base classes. The stack turns the upward walk round: for C from B from A the
        // order is A, B, C.
        var chain = new Stack<Type>();
        for (var at = type; at is not null && at != typeof(object); at = at.BaseType)
            chain.Push(at);
        var members = new List<FieldMember>();
        foreach (var at in chain)
            foreach (var member in at.GetMembers(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (member.GetCustomAttribute<FieldAttribute>(inherit: false) is { } mark)
                    members.Add(new FieldMember(mark.Name ?? member.Name, member));
        Members = members;
        // When two members share a name the later one wins, so a derived class's member hides its
        // base's in Find, while Members keeps both.
        foreach (var member in members)
            byName[member.Name] = member;
    }

    public Type Type { get; }

    public IReadOnlyList<FieldMember> Members { get; }

    public static FieldPlan Of(Type type) => Known.GetOrAdd(type, static type => new FieldPlan(type));

    /// <summary>By its exact name; null when the class has no such field.</summary>
    public FieldMember? Find(string name) => byName.GetValueOrDefault(name);

    public T New<T>() => constructor is null
        ? throw new InvalidOperationException($"{Type} needs a constructor without parameters to be made from a file or copied.")
        : (T)constructor.Invoke()!;
}

public sealed class FieldMember
{
    private readonly FieldInfo? field;
    private readonly PropertyInfo? property;

    internal FieldMember(string name, MemberInfo member)
    {
        Name = name;
        field = member as FieldInfo;
        property = member as PropertyInfo;
        Type = field?.FieldType ?? property!.PropertyType;
        // Strings count because they can't change. An int, a DateTime or a Vector3 is plain; an
        // int? is not, being generic, nor is a struct from another namespace.
        IsPlain = Type.IsPrimitive || Type.IsEnum || Type == typeof(string)
            || (Type.IsValueType && Type.Namespace is "System" or "System.Numerics" && !Type.IsGenericType);
    }

    public string Name { get; }

    public Type Type { get; }

    /// <summary>Holds no reference that a copy would have to follow.</summary>
    internal bool IsPlain { get; }

    public object? Get(object owner) => field is not null ? field.GetValue(owner) : property!.GetValue(owner);

    public void Set(object owner, object? value)
    {
        if (field is not null)
            field.SetValue(owner, value);
        else
            property!.SetValue(owner, value);
    }
}
