using System.Globalization;

namespace Quorvel.UserData;

/// <summary>The value of a story attribute: a number, a flag or a text.</summary>
public sealed class AttributeValue
{
    private ValueType valType;
    private long longVal;
    private bool boolVal;
    private string strVal = "";

    public AttributeValue() { }

    public AttributeValue(long value) => longVal = value;

    public AttributeValue(bool value) => (valType, boolVal) = (ValueType.Bool, value);

    public AttributeValue(string value) => (valType, strVal) = (ValueType.String, value);

    public enum ValueType { Long, Bool, String }

    /// <summary>Which of the reader's tracked qualities this belongs to.</summary>
    public AttributeType AttributeType { get; set; } = AttributeType.None;

    public ValueType ValType => valType;
    public bool IsLong => valType == ValueType.Long;
    public bool IsBool => valType == ValueType.Bool;
    public bool IsString => valType == ValueType.String;
    public long LongValue => longVal;
    public bool BoolValue => boolVal;
    public string StrValue => strVal;

    public static implicit operator AttributeValue(int value) => new(value);

    public static implicit operator AttributeValue(long value) => new(value);

    public static implicit operator AttributeValue(bool value) => new(value);

    public static implicit operator AttributeValue(string value) => new(value);

    public static AttributeValue operator +(AttributeValue value, long number) => new(value.longVal + number);

    public static AttributeValue operator -(AttributeValue value, long number) => new(value.longVal - number);

    /// <summary>Changes the attribute itself: numbers add up, a flag is replaced, a text is appended.</summary>
    public static AttributeData operator +(AttributeData data, AttributeValue value)
    {
        switch (value.valType)
        {
            case ValueType.Long: data.LongVal += value.longVal; break;
            case ValueType.Bool: data.BoolVal = value.boolVal; break;
            case ValueType.String: data.StrVal += value.strVal; break;
        }
        return data;
    }

    /// <summary>The type stays what it is.</summary>
    public void SetValue(long value) => longVal = value;

    public void SetValue(bool value) => boolVal = value;

    public void SetValue(string value) => strVal = value;

    /// <param name="type">As tables write it: 1 number, 2 flag, 3 text.</param>
    public void SetValType(int type)
    {
        if (type is >= 1 and <= 3)
            valType = (ValueType)(type - 1);
        else
            LogUtil.Error($"[AttributeValue] There is no type {type}.");
    }

    public override string ToString() => valType switch
    {
        ValueType.Long => longVal.ToString(CultureInfo.InvariantCulture),
        ValueType.Bool => boolVal ? "True" : "False",
        _ => strVal,
    };
}
