using System.Globalization;

namespace Server.Models.Data;

/// <summary>One attribute of a story: a number, a flag or a text, which the script sets and tests.</summary>
[WireRecord]
public sealed class AttributeData
{
    public string? Key;

    /// <summary>Which of the three values counts.</summary>
    public EValueType ValType;

    public long LongVal;
    public bool BoolVal;
    public string? StrVal;

    public AttributeData()
    {
    }

    public AttributeData(AttributeData other)
    {
        Key = other.Key;
        ValType = other.ValType;
        LongVal = other.LongVal;
        BoolVal = other.BoolVal;
        StrVal = other.StrVal;
    }

    /// <summary>Changes the left attribute itself: numbers add up, a flag or a text is replaced. The right one's type decides.</summary>
    public static AttributeData operator +(AttributeData left, AttributeData right)
    {
        switch (right.ValType)
        {
            case EValueType.Long:
                left.LongVal += right.LongVal;
                break;
            case EValueType.Bool:
                left.BoolVal = right.BoolVal;
                break;
            case EValueType.String:
                left.StrVal = right.StrVal;
                break;
        }

        return left;
    }

    /// <summary>Changes the left attribute itself. Only numbers can be taken away.</summary>
    public static AttributeData operator -(AttributeData left, AttributeData right)
    {
        if (right.ValType == EValueType.Long)
            left.LongVal -= right.LongVal;
        return left;
    }

    /// <summary>Clears the values; name and type stay.</summary>
    public void Reset()
    {
        LongVal = 0;
        BoolVal = false;
        StrVal = "";
    }

    public override string? ToString() => ValType switch
    {
        EValueType.Long => LongVal.ToString(CultureInfo.InvariantCulture),
        EValueType.Bool => BoolVal.ToString(),
        EValueType.String => StrVal,
        _ => "",
    };
}

public enum EValueType
{
    Long,
    Bool,
    String,
}
