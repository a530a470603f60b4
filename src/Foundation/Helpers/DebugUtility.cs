namespace Quorvel;

public static class DebugUtility
{
    /// <summary>How many components of a type an object and everything below it carry, inactive ones too; without a type, how many objects there are.</summary>
    public static int CountObjectChildren(SceneObject obj, Type? type = null) =>
        (type is null ? 1 : obj.Components.Count(type.IsInstanceOfType)) + obj.Children.Sum(child => CountObjectChildren(child, type));
}
