namespace Fablet.Engine;

/// <summary>The ready-made shaders. Content asks for them by name.</summary>
public static class Shaders
{
    private static readonly Dictionary<string, Lazy<Shader>> All = new()
    {
        // As if a lamp were held to it.
        ["Lit"] = Make("""
            uniform shader picture;
            half4 main(float2 at) {
                half4 c = picture.eval(at);
                return half4(min(c.rgb * 1.25 + half3(0.22, 0.16, 0.06) * c.a, half3(c.a)), c.a);
            }
            """),
        // Cut out with a mask whose borders keep their size. The slices say where the borders end, in the mask and in the area: left, right,
        // top, bottom. The scale says how much larger the area is than the mask: its middle in x and y, then all of it.
        ["AlphaMask"] = Make("""
            uniform shader picture;
            uniform shader _AlphaMask;
            uniform float2 size;
            uniform float4 _AlphaMaskScale;
            uniform float4 _AlphaMaskSlices;
            uniform float4 _AlphaMaskScaledSlices;
            float along(float p, float2 own, float2 scaled, float middle, float whole) {
                return p < scaled.x ? p * whole : p > scaled.y ? 1 - (1 - p) * whole : own.x + (p - scaled.x) * whole / middle;
            }
            half4 main(float2 at) {
                float2 p = at / size;
                float2 mask = float2(
                    along(p.x, _AlphaMaskSlices.xy, _AlphaMaskScaledSlices.xy, _AlphaMaskScale.x, _AlphaMaskScale.z),
                    along(p.y, _AlphaMaskSlices.zw, _AlphaMaskScaledSlices.zw, _AlphaMaskScale.y, _AlphaMaskScale.w));
                return picture.eval(at) * _AlphaMask.eval(mask * size).a;
            }
            """),
    };

    public static Shader AlphaMask => All["AlphaMask"].Value;

    /// <summary>Null when there is none of that name.</summary>
    public static Shader? Find(string name) => All.TryGetValue(name, out var shader) ? shader.Value : null;

    private static Lazy<Shader> Make(string source) => new(() => new Shader(source));
}
