using System.Reflection;
using Fablet.Engine;

namespace Fablet.Content;

/// <summary>What a view's components count on and its template leaves out: a tap would meet nothing there.</summary>
internal static class UnsetFields
{
    private static readonly Dictionary<Type, List<FieldInfo>> Required = [];

    public static IEnumerable<(string Component, string Field)> Of(SceneObject template) =>
        from component in template.GetAllInChildren<Component>(includeInactive: true)
        from field in RequiredBy(component.GetType())
        where field.GetValue(component) is null
        select (component.GetType().Name, field.GetCustomAttribute<FieldAttribute>()!.Name ?? field.Name);

    /// <summary>Fields that can't be null by their declaration.</summary>
    private static List<FieldInfo> RequiredBy(Type type)
    {
        if (Required.TryGetValue(type, out var known))
            return known;
        var nullability = new NullabilityInfoContext();
        var fields = new List<FieldInfo>();
        for (var at = type; at is not null; at = at.BaseType)
        {
            var own = at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly);
            fields.AddRange(own.Where(field =>
                !field.FieldType.IsValueType && field.IsDefined(typeof(FieldAttribute)) && nullability.Create(field).ReadState == NullabilityState.NotNull));
        }
        return Required[type] = fields;
    }
}
