using System.Globalization;
using Quorvel.UserData;

/// <summary>Attributes as testers see and type them.</summary>
internal static class AttributeTexts
{
    public static string Of(AttributeData attribute) => attribute.ValType switch
    {
        EValueType.Long => attribute.LongVal.ToString(CultureInfo.InvariantCulture),
        EValueType.Bool => attribute.BoolVal.ToString(),
        EValueType.String => attribute.StrVal ?? "",
        _ => "",
    };

    /// <summary>Null when the text is no value of this type.</summary>
    public static AttributeValue? Read(string text, EValueType type) => type switch
    {
        EValueType.Long when long.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) => number,
        EValueType.Bool when bool.TryParse(text, out var flag) => flag,
        EValueType.String => text,
        _ => null,
    };

    /// <summary>What a new attribute becomes: a number or a flag if it looks like one.</summary>
    public static AttributeValue Guess(string text) => Read(text, EValueType.Long) ?? Read(text, EValueType.Bool) ?? text;
}
