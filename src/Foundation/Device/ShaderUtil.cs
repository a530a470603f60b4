namespace Quorvel.CoreUtil;

/// <summary>Under which names materials keep what many effects need.</summary>
public static class ShaderUtil
{
    public const string PropertyID_MainTex = "_MainTex";
    public const string PropertyID_Color = "_Color";
    public const string PropertyID_Intensity = "_Intensity";
    public const string PropertyID_TempRT = "_TempRT";
    public const string PropertyID_BlurSize = "_BlurSize";
}
