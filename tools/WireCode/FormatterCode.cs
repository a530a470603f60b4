using System.Collections.Immutable;
using Microsoft.CodeAnalysis;

namespace Fablet.WireCode;

/// <summary>
/// What one record, union or class of saved values adds to the code of its project. As long as these texts stay the same, the compiler keeps
/// what it has.
/// </summary>
/// <param name="Class">The formatter of a record; nothing for the others.</param>
/// <param name="Makers">A line for each type that occurs, which makes its formatter.</param>
internal record struct FormatterCode(string Class, string Makers)
{
    private static readonly SymbolDisplayFormat FullName =
        SymbolDisplayFormat.FullyQualifiedFormat.AddMiscellaneousOptions(SymbolDisplayMiscellaneousOptions.ExpandValueTuple);

    public static FormatterCode OfRecord(INamedTypeSymbol record)
    {
        var type = NameOf(record);
        var name = $"{record.Name}Formatter";
        var members = MembersOf(record).ToList();
        var writes = members.Select((member, i) =>
            $"{(IsOnlyIfSet(member) ? $"if ({IsSet(member)}) " : "")}{{ writer.WriteRaw(Names[{i}]); {Write(member)}; }}");
        var leftOut = string.Concat(members.Where(IsOnlyIfSet).Select(member => $" + ({IsSet(member)} ? 0 : 1)"));
        var reads = members.Select((member, i) => $"case {i}: record.{member.Name} = {Read(member.Type)}; break;");
        var makers = members.Where(member => !IsScalar(member.Type)).SelectMany(member => MakersOf(member.Type));
        return new(MissingNumber(record) + $$"""
            internal sealed class {{name}}() : RecordFormatter<{{type}}>({{string.Join(", ", members.Select(member => $"\"{member.Name}\""))}})
            {
                protected override {{type}} Make() => new();

                protected override int CountLeftOut({{type}} record) => 0{{leftOut}};

                protected override void WriteMembers(ref MessagePackWriter writer, {{type}} record, MessagePackSerializerOptions options)
                {
                    {{string.Join("\n        ", writes)}}
                }

                protected override void ReadMember(ref MessagePackReader reader, {{type}} record, int index, MessagePackSerializerOptions options)
                {
                    switch (index)
                    {
                        {{string.Join("\n            ", reads)}}
                    }
                }
            }

            """, string.Join("\n", makers.Prepend(Maker(record, $"new {name}()"))));
    }

    /// <summary>A request without a number would be sent as nothing.</summary>
    private static string MissingNumber(INamedTypeSymbol record) =>
        record.BaseType is { } union && NumbersOf(union) is { Count: > 0 } numbers && !numbers.Contains(record, SymbolEqualityComparer.Default)
            ? $"#error {record.Name} can't be sent: give it a number, as a [WireUnion] of {union.Name}.\n" : "";

    private static List<ISymbol?> NumbersOf(INamedTypeSymbol union)
    {
        var entries = union.GetAttributes().Where(attribute => attribute.AttributeClass?.Name == "WireUnionAttribute");
        return [.. entries.Select(entry => entry.ConstructorArguments[1].Value as ISymbol)];
    }

    public static FormatterCode OfUnion(INamedTypeSymbol union, ImmutableArray<AttributeData> entries)
    {
        var records = entries.Select(entry => $".With<{NameOf((ITypeSymbol)entry.ConstructorArguments[1].Value!)}>({entry.ConstructorArguments[0].Value})");
        return new("", Maker(union, $"new UnionFormatter<{NameOf(union)}>(){string.Concat(records)}"));
    }

    public static FormatterCode OfValues(INamedTypeSymbol owner)
    {
        var types = owner.GetMembers().Select(member => (member as IPropertySymbol)?.Type ?? (member as IFieldSymbol)?.Type).OfType<ITypeSymbol>();
        return new("", string.Join("\n", types.Where(type => !IsScalar(type)).SelectMany(MakersOf)));
    }

    /// <summary>In the order of their declaration, base classes first.</summary>
    private static IEnumerable<IFieldSymbol> MembersOf(INamedTypeSymbol type)
    {
        var inherited = type.BaseType is { } above ? MembersOf(above) : [];
        return inherited.Concat(type.GetMembers().OfType<IFieldSymbol>()
            .Where(field => field is { IsStatic: false, DeclaredAccessibility: Accessibility.Public })
            .Where(field => !Has(field, "OffWireAttribute")));
    }

    private static bool IsOnlyIfSet(IFieldSymbol member) => Has(member, "OnlyIfSetAttribute");

    private static string IsSet(IFieldSymbol member) => !Has(member.Type, "WireRecordAttribute") ? IsSet($"record.{member.Name}", member.Type)
        : string.Join(" || ", MembersOf((INamedTypeSymbol)member.Type).Select(inner => IsSet($"record.{member.Name}?.{inner.Name}", inner.Type)));

    private static string IsSet(string value, ITypeSymbol type) => $"{value} is {(type.GetMembers("Count").IsEmpty ? "not null" : "{ Count: > 0 }")}";

    private static bool Has(ISymbol symbol, string name) => symbol.GetAttributes().Any(attribute => attribute.AttributeClass?.Name == name);

    // Scalars go straight to writer and reader, enumerations as their numbers, the rest through its formatter.
    private static string Write(IFieldSymbol member) =>
        !IsScalar(member.Type) ? $"{FormatterOf(member.Type)}.Serialize(ref writer, record.{member.Name}, options)"
        : $"writer.Write(({NameOf(ScalarOf(member.Type))})record.{member.Name})";

    private static string Read(ITypeSymbol type) =>
        !IsScalar(type) ? $"{FormatterOf(type)}.Deserialize(ref reader, options)"
        : $"({NameOf(type)})reader.Read{ScalarOf(type).Name}()";

    private static string FormatterOf(ITypeSymbol type) => $"GeneratedResolver.FormatterCache<{NameOf(type)}>.Formatter";

    private static bool IsScalar(ITypeSymbol type) => ScalarOf(type).SpecialType is SpecialType.System_Boolean or SpecialType.System_Byte
        or SpecialType.System_Int32 or SpecialType.System_UInt32 or SpecialType.System_Int64 or SpecialType.System_UInt64 or SpecialType.System_String;

    private static ITypeSymbol ScalarOf(ITypeSymbol type) => (type as INamedTypeSymbol)?.EnumUnderlyingType ?? type;

    private static string NameOf(ITypeSymbol type) => type.ToDisplayString(FullName);

    private static string Maker(ITypeSymbol type, string formatter) => $"[typeof({NameOf(type)})] = static () => {formatter},";

    /// <summary>For a list, also what is in it. Records and unions have their own lines; for anything else the package finds a formatter at run time.</summary>
    private static IEnumerable<string> MakersOf(ITypeSymbol type)
    {
        ImmutableArray<ITypeSymbol> inner = type switch
        {
            IArrayTypeSymbol array => [array.ElementType],
            INamedTypeSymbol named => named.TypeArguments,
            _ => [],
        };
        var generic = $"Formatter<{string.Join(", ", inner.Select(NameOf))}>()";
        var formatter = type switch
        {
            { TypeKind: TypeKind.Enum } => $"new GenericEnumFormatter<{NameOf(type)}>()",
            { SpecialType: SpecialType.System_String } => "NullableStringFormatter.Instance",
            _ when IsScalar(type) => $"{type.Name}Formatter.Instance",
            IArrayTypeSymbol when inner[0].SpecialType == SpecialType.System_Byte => "ByteArrayFormatter.Instance",
            IArrayTypeSymbol => "new Array" + generic,
            { Name: "Dictionary" } => "new Map" + generic,
            { Name: "List" or "HashSet" or "Nullable" or "ValueTuple" } => $"new {type.Name}{generic}",
            _ => null,
        };
        return inner.SelectMany(MakersOf).Concat(formatter is null ? [] : [Maker(type, formatter)]);
    }
}
