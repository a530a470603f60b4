namespace Fablet.Engine;

/// <summary>The ready-made shaders. Content asks for them by name.</summary>
public static class Shaders
{
    private const string Luminance = "half grey(half4 c) { return dot(c.rgb, half3(0.299, 0.587, 0.114)); }\n";

    private static readonly Dictionary<string, Lazy<Shader>> All = new()
    {
        ["Gray"] = Make("""
            uniform shader picture;
            uniform float _Intensity;
            half4 main(float2 at) {
                half4 c = picture.eval(at);
                return half4(mix(c.rgb, half3(grey(c)), half(_Intensity)), c.a);
            }
            """),
        ["GrayWithHue"] = Make("""
            uniform shader picture;
            uniform float _Intensity;
            uniform float4 _Color;
            half4 main(float2 at) {
                half4 c = picture.eval(at);
                return half4(mix(c.rgb, grey(c) * half3(_Color.rgb), half(_Intensity)), c.a);
            }
            """),
        // As if a lamp were held to it.
        ["Lit"] = Make("""
            uniform shader picture;
            half4 main(float2 at) {
                half4 c = picture.eval(at);
                return half4(min(c.rgb * 1.25 + half3(0.22, 0.16, 0.06) * c.a, half3(c.a)), c.a);
            }
            """),
        ["ColorMask"] = Make("""
            uniform shader picture;
            uniform float4 _Color;
            half4 main(float2 at) {
                half4 c = picture.eval(at);
                return half4(mix(c.rgb, half3(_Color.rgb) * c.a, half(_Color.a)), c.a);
            }
            """),
        // A whirl around the middle: the picture turns, stretches and fades while a ring of radius _RaduisX, _RaduisY pulls it inwards.
        ["Distortion"] = Make("""
            uniform shader picture;
            uniform float2 size;
            uniform float _RotScale;
            uniform float _Alpha;
            uniform float _UVRate;
            uniform float _MaxPoint;
            uniform float _RaduisX;
            uniform float _RaduisY;
            half4 main(float2 at) {
                float2 p = at / size - 0.5;
                float far = length(p / max(float2(_RaduisX, _RaduisY), float2(0.001)));
                float pull = 1 - smoothstep(0, 1, far);
                float turn = _RotScale * pull;
                float2 q = p * size;
                q = float2(cos(turn) * q.x - sin(turn) * q.y, sin(turn) * q.x + cos(turn) * q.y) / size;
                q *= 1 - _MaxPoint * pull;
                q += _UVRate * pull * p;
                return picture.eval((q + 0.5) * size) * half(_Alpha);
            }
            """),
        // Round holes; their centres count from the middle of the area, y up.
        ["RoundHole"] = Make(Hole("_Center", "_Radius")),
        ["CircleCut"] = Make(Hole("_CircleCenter", "_CircleRadius")),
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
        // Shifted shards with bright edges.
        ["Broken"] = Make("""
            uniform shader picture;
            uniform float2 size;
            uniform float _BrokenScale;
            uniform float _LuminanceScale;
            // Without sine, which every graphics card rounds in its own way.
            float2 spot(float2 cell) {
                float3 p = fract(float3(cell.x, cell.y, cell.x) * float3(0.1031, 0.1030, 0.0973));
                p += dot(p, p.yzx + 33.33);
                return fract((p.xx + p.yz) * p.zy);
            }
            half4 main(float2 at) {
                float2 p = at / size.x * 7;
                float2 home = floor(p);
                float near = 9; float next = 9; float2 shard = home;
                for (int y = -1; y <= 1; y++) for (int x = -1; x <= 1; x++) {
                    float2 cell = home + float2(float(x), float(y));
                    float d = distance(p, cell + spot(cell));
                    if (d < near) { next = near; near = d; shard = cell; } else if (d < next) { next = d; }
                }
                half4 c = picture.eval(at + (spot(shard + 7) - 0.5) * _BrokenScale * size.x);
                float edge = 1 - smoothstep(0.0, 0.05, next - near);
                return half4(min(c.rgb + half(edge * _LuminanceScale) * c.a, half3(c.a)), c.a);
            }
            """),
    };

    public static Shader Gray => All["Gray"].Value;

    public static Shader GrayWithHue => All["GrayWithHue"].Value;

    public static Shader ColorMask => All["ColorMask"].Value;

    public static Shader Distortion => All["Distortion"].Value;

    public static Shader RoundHole => All["RoundHole"].Value;

    public static Shader CircleCut => All["CircleCut"].Value;

    public static Shader AlphaMask => All["AlphaMask"].Value;

    public static Shader Broken => All["Broken"].Value;

    /// <summary>Null when there is none of that name.</summary>
    public static Shader? Find(string name) => All.TryGetValue(name, out var shader) ? shader.Value : null;

    private static string Hole(string center, string radius) => $$"""
        uniform shader picture;
        uniform float2 size;
        uniform float2 {{center}};
        uniform float {{radius}};
        half4 main(float2 at) {
            float far = distance(float2(at.x - size.x / 2, size.y / 2 - at.y), {{center}});
            return picture.eval(at) * half(smoothstep({{radius}} - 1, {{radius}} + 1, far));
        }
        """;

    private static Lazy<Shader> Make(string source) => new(() => new Shader(source.Contains("grey(") ? Luminance + source : source));
}
