public static class TypeUtility
{
    /// <summary>The member with that value, or the fallback when the enumeration has none.</summary>
    public static T GetEnumFromInt<T>(int n, T d) where T : struct, Enum => Enum.IsDefined(typeof(T), n) ? (T)Enum.ToObject(typeof(T), n) : d;
}
