/*
 * Holds a colour as four floats and converts it to and from Skia's bytes and hex text. Parse
 * relies on TryParse, which builds an SKColor and lets the implicit conversion divide by 255;
 * ToString goes the other way through Byte. Arithmetic is not clamped, so parts may leave 0…1
 * until they become bytes.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>0…1 each, alpha not multiplied in. As a tint it multiplies: white changes nothing.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White => new(1, 1, 1);

    public static Color Black => new(0, 0, 0);

    /// <summary>
    /// All four parts are zero: default skips the constructor, so alpha does not get its 1.
    /// </summary>
    public static Color Clear => default;

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static Color Lerp(Color from, Color to, float part) => new(
        float.Lerp(from.R, to.R, part), float.Lerp(from.G, to.G, part), float.Lerp(from.B, to.B, part), float.Lerp(from.A, to.A, part));

    public static implicit operator SKColor(Color color) => new(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A));

    public static implicit operator Color(SKColor color) => new(color.Red / 255f, color.Green / 255f, color.Blue / 255f, color.Alpha / 255f);

    /// <summary>"#RGB" or "#RRGGBB", with two digits for alpha "#RRGGBBAA", with one "#RGBA".</summary>
    public static Color Parse(string text) =>
        TryParse(text, out var color) ? color : throw new FormatException($"\"{text}\" is no colour such as #F4B740.");

    public static bool TryParse([NotNullWhen(true)] string? text, out Color color)
    {
        color = default;
        if (text is null || !text.StartsWith('#'))
            return false;
        var digits = text.AsSpan(1);
        // AllowHexSpecifier alone refuses signs and spaces, and eight digits just fill the uint.
        if (digits.Length is not (3 or 4 or 6 or 8) || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value))
            return false;
        if (digits.Length == 3)
            value = value << 4 | 0xF;
        if (digits.Length == 6)
            value = value << 8 | 0xFF;
        // Spreads four digits to one per byte, then doubles each: #F80 is F80F by now, becomes
        // 0F08000F, times 0x11 FF8800FF.
        if (digits.Length <= 4)
            value = ((value & 0xF000) << 12 | (value & 0xF00) << 8 | (value & 0xF0) << 4 | (value & 0xF)) * 0x11;
        color = new SKColor((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
        return true;
    }

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public override string ToString()
    {
        SKColor bytes = this;
        return $"#{bytes.Red:X2}{bytes.Green:X2}{bytes.Blue:X2}{bytes.Alpha:X2}";
    }

    /// <summary>
    /// The cast cuts off, so the added half rounds: 0.5 gives 128. Bytes divided by 255 come back
    /// unchanged.
    /// </summary>
    private static byte Byte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}
