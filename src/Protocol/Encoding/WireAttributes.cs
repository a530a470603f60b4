namespace Server.Models;

/// <summary>
/// A class that is sent or saved: a map by member name. Its public fields are its members, in the order of their declaration, base classes first;
/// initialisers are the defaults that stay when a sender leaves a member out. Renaming a member breaks stored data and peers.
/// tools/WireCode writes the formatter while the project is compiled; a project with records names it as its analyzer.
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class WireRecordAttribute : Attribute;

/// <summary>A class whose members are saved one by one: each type among them gets its formatter.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class WireValuesAttribute : Attribute;

/// <summary>A member that is neither sent nor saved.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class OffWireAttribute : Attribute;

/// <summary>
/// A member that is left out while it is null or its Count is 0. One that is a record is left out also while this holds for all members of
/// that record. Peers that don't know the member see the rest as it always was.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class OnlyIfSetAttribute : Attribute;

/// <summary>One of the records that a value of this base type or interface can be, with its number on the wire.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Interface, AllowMultiple = true, Inherited = false)]
public sealed class WireUnionAttribute(int key, Type record) : Attribute
{
    public int Key { get; } = key;

    public Type Record { get; } = record;
}
