using System.Numerics;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>
/// A small program that answers the colour of each point, in Skia's shading language: <c>half4 main(float2 at)</c>, with "at" in pixels
/// from the top left of the drawn area. It may declare <c>uniform shader picture</c> (what is drawn, at the same points),
/// <c>uniform float2 size</c> (of the area), and the material's values and textures by their names.
/// </summary>
public sealed partial class Shader : EngineObject
{
    private readonly SKRuntimeEffect effect;
    private readonly Dictionary<string, int> uniforms = [];

    public Shader(string source)
    {
        effect = SKRuntimeEffect.CreateShader(source, out var errors);
        if (effect is null)
            throw new ArgumentException($"The shader can't be compiled: {errors}");
        foreach (Match match in NumberUniform.Matches(source))
            uniforms[match.Groups["name"].Value] = match.Groups["size"].Value is { Length: 1 } size ? size[0] - '0' : 1;
    }

    internal SKShader Over(Sprite sprite, Rect area, Material material)
    {
        var scale = area.Size / new Vector2(sprite.Area.Width, sprite.Area.Height);
        using var picture = ImageShader(sprite.Texture,
            new SKMatrix(scale.X, 0, -sprite.Area.Left * scale.X, 0, scale.Y, -sprite.Area.Top * scale.Y, 0, 0, 1));
        return Over(picture, area.Size, material, SKMatrix.CreateTranslation(area.X, -area.Top));
    }

    /// <param name="place">From the shader's own points to those of the canvas.</param>
    internal SKShader Over(SKShader picture, Vector2 size, Material material, SKMatrix place)
    {
        using var values = new SKRuntimeEffectUniforms(effect);
        using var pictures = new SKRuntimeEffectChildren(effect);
        foreach (var (name, parts) in uniforms)
            if (name == "size")
                values[name] = new SKPoint(size.X, size.Y);
            else if (name == "_Color")
                values[name] = Vector(material.Color);
            else
                SetValue(values, name, parts, material.GetVector(name));

        List<SKShader>? textures = null;
        foreach (var name in effect.Children)
            if (name == "picture")
                pictures[name] = picture;
            else if (material.GetTexture(name) is { } texture)
            {
                // A texture covers the whole area, whatever its own size.
                var shader = ImageShader(texture, SKMatrix.CreateScale(size.X / texture.Width, size.Y / texture.Height));
                (textures ??= []).Add(shader);
                pictures[name] = shader;
            }
        var made = effect.ToShader(values, pictures, place);
        textures?.ForEach(static shader => shader.Dispose());
        return made;
    }

    private static SKShader ImageShader(Texture texture, SKMatrix place) =>
        texture.Image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear), place);

    [GeneratedRegex(@"\buniform\s+(?:float|half)(?<size>[234]?)\s+(?<name>\w+)")]
    private static partial Regex NumberUniform { get; }

    private static float[] Vector(Color color) => [color.R, color.G, color.B, color.A];

    private static void SetValue(SKRuntimeEffectUniforms values, string name, int parts, Vector4 value) =>
        values[name] = parts switch
        {
            1 => value.X,
            2 => new SKPoint(value.X, value.Y),
            3 => new SKPoint3(value.X, value.Y, value.Z),
            _ => new[] { value.X, value.Y, value.Z, value.W },
        };
}
