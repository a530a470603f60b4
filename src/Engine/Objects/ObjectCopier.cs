/*
 * Clones a tree of scene objects in two passes. CopyTree first builds the objects and components
 * and pairs each original with its twin in copies; then CopyFields fills the components' fields,
 * while CopyValue decides what is duplicated and what is shared. The result is a dormant root, so
 * no hook runs on it until the caller places it with SetParent.
 */
using System.Collections;

namespace Fablet.Engine;

/// <summary>Copies a tree of objects with its components and their fields. One copier makes one copy.</summary>
internal sealed class ObjectCopier
{
    /// <summary>
    /// Compares by identity. Entries stay after a copy, so copying the same tree again with this
    /// copier would throw at Add.
    /// </summary>
    private readonly Dictionary<EngineObject, EngineObject> copies = new(ReferenceEqualityComparer.Instance);

    public SceneObject Copy(SceneObject original)
    {
        var copy = CopyTree(original);
        // Waits until the whole tree exists: a field may point to a component that stands later in
        // it, whose twin must be known by then.
        foreach (var (from, to) in copies)
            if (from is Component)
                CopyFields(from, to);
        return copy;
    }

    private SceneObject CopyTree(SceneObject original)
    {
        var copy = SceneObject.NewDormant(original.Name, original.ActiveSelf);
        copy.Layer = original.Layer;
        copy.LocalPosition = original.LocalPosition;
        copy.LocalAngle = original.LocalAngle;
        copy.LocalScale = original.LocalScale;
        copies.Add(original, copy);
        foreach (var component in original.Components)
        {
            var twin = FieldPlan.Of(component.GetType()).New<Component>();
            copy.AddSilently(twin);
            twin.Enabled = component.Enabled;
            copies.Add(component, twin);
        }
        // Attach appends, so the children keep their order.
        foreach (var child in original.Children)
            CopyTree(child).Attach(copy);
        return copy;
    }

    private void CopyFields(object from, object to)
    {
        foreach (var member in FieldPlan.Of(from.GetType()).Members)
            member.Set(to, member.IsPlain ? member.Get(from) : CopyValue(member.Get(from)));
    }

    private object? CopyValue(object? value)
    {
        switch (value)
        {
            case null or string or Delegate:
                return value;
            case EngineObject reference:
                return copies.GetValueOrDefault(reference, reference);
            // Must stand before IList, which arrays implement too: they have no parameterless
            // constructor for Activator.
            case Array array:
                var newArray = (Array)array.Clone();
                for (var i = 0; i < newArray.Length; i++)
                    newArray.SetValue(CopyValue(newArray.GetValue(i)), i);
                return newArray;
            case IDictionary dictionary:
                var newDictionary = (IDictionary)Activator.CreateInstance(value.GetType())!;
                foreach (DictionaryEntry entry in dictionary)
                    newDictionary.Add(CopyValue(entry.Key)!, CopyValue(entry.Value));
                return newDictionary;
            case IList list:
                var newList = (IList)Activator.CreateInstance(value.GetType())!;
                foreach (var item in list)
                    newList.Add(CopyValue(item));
                return newList;
            case IEnumerable items when ValueReader.ElementType(value.GetType()) is { } element:
                return ValueReader.ToList(value.GetType(), element, items.Cast<object?>().Select(CopyValue));
        }

        var plan = FieldPlan.Of(value.GetType());
        // With no members to fill in, a new object would lose its content, so the copy shares this
        // one.
        if (plan.Members.Count == 0)
            return value;
        var record = plan.New<object>();
        CopyFields(value, record);
        return record;
    }
}
