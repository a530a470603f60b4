using System.Collections;
using System.Diagnostics.CodeAnalysis;

public static class TypeUtility
{
    /// <summary>The member with that value, or the fallback when the enumeration has none.</summary>
    public static T GetEnumFromInt<T>(int n, T d) where T : struct, Enum => Enum.IsDefined(typeof(T), n) ? (T)Enum.ToObject(typeof(T), n) : d;

    /// <summary>32 bits for each number, the lowest first.</summary>
    [return: NotNullIfNotNull(nameof(array))]
    public static BitArray? ConvertIntArrayToBitArray(int[]? array) => array is null ? null : new BitArray(array);

    [return: NotNullIfNotNull(nameof(bits))]
    public static int[]? ConvertBitArrayToIntArray(BitArray? bits)
    {
        if (bits is null)
            return null;
        var numbers = new int[(bits.Count + 31) / 32];
        bits.CopyTo(numbers, 0);
        return numbers;
    }
}
