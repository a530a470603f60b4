namespace Quorvel;

/// <summary>Says that a static member stands for one of an interface. For readers only.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class InterfaceMethodAttribute(Type interfaceType) : Attribute
{
    public Type InterfaceType { get; } = interfaceType;
}
