/*
 * Drives settings of a post-processing volume from up to three values that are pushed again in
 * each late update. The fields go through the Value setters to Push, which looks for bindings with
 * that value's name and hands their entry to Set. Each subclass fixes the type of the values and
 * maps an entry, which is the name of one of its methods, to that method. A missing volume or
 * setting is passed over silently; only an entry that Set does not know is logged.
 */
namespace Quorvel.PostProcessing;

/// <summary>Which of a control's values goes where.</summary>
public sealed class Binding
{
    /// <summary>"value1", "value2" or "value3".</summary>
    [Field] public string name = "";

    /// <summary>One of the control's setters.</summary>
    [Field] public string entry = "";
}

/// <summary>Three values that clips can change, each handed on to settings of a volume in the same frame.</summary>
public abstract class PostProcessSettingsControl<T> : Component where T : struct
{
    /// <summary>Null: the volume on the same object.</summary>
    [Field] protected PostProcessVolume? volume;

    /// <summary>
    /// Assigning Value1 to Value3 from outside does not change these fields, so while the switch is
    /// on, the next late update pushes the field's value over it.
    /// </summary>
    [Field] private T value1;
    [Field] private bool value1Enabled;
    [Field] private T value2;
    [Field] private bool value2Enabled;
    [Field] private T value3;
    [Field] private bool value3Enabled;
    /// <summary>
    /// Several bindings may name the same value, and each gets it. In the float control, "value2"
    /// with "Grayscale_Intensity" and a field of 0.5 sets the intensity of Grayscale to 0.5,
    /// provided value2Enabled is on.
    /// </summary>
    [Field] private List<Binding> bindings = [];

    /// <summary>Nothing happens while its switch is off.</summary>
    public T Value1 { set => Push("value1", value1Enabled, value); }

    public T Value2 { set => Push("value2", value2Enabled, value); }

    public T Value3 { set => Push("value3", value3Enabled, value); }

    /// <summary>
    /// Looked up only while none is set, so a volume assigned beforehand wins over the one beside
    /// the control.
    /// </summary>
    protected override void OnEnable() => volume ??= Get<PostProcessVolume>();

    /// <summary>After the animation.</summary>
    protected override void OnLateUpdate() => (Value1, Value2, Value3) = (value1, value2, value3);

    /// <returns>False: the control has no such setter.</returns>
    protected abstract bool Set(string entry, T value);

    private void Push(string name, bool isEnabled, T value)
    {
        if (!isEnabled)
            return;
        // A binding that fails gets an empty name, which matches none of the three values. The
        // list itself is not changed, so the loop can go on to the others.
        foreach (var binding in bindings)
            if (binding.name == name && !Set(binding.entry, value))
            {
                LogUtil.Error($"[{GetType().Name}] There is nothing called {binding.entry} to be set");
                // Once, not in every frame.
                binding.name = "";
            }
    }
}

public sealed class PostProcessSettingsBoolControl : PostProcessSettingsControl<bool>
{
    /// <summary>
    /// Without a volume or this setting the assignment is skipped, yet Set returns true, so the
    /// binding stays and works once the setting is there.
    /// </summary>
    public void AmbientOcclusion_AmbientOnly(bool isOn) => volume?.GetSetting<AmbientOcclusion>()?.AmbientOnly = isOn;

    protected override bool Set(string entry, bool value)
    {
        switch (entry)
        {
            // Bindings hold the method's name as text, so renaming the method makes those that use
            // the old name fail.
            case nameof(AmbientOcclusion_AmbientOnly): AmbientOcclusion_AmbientOnly(value); return true;
            default: return false;
        }
    }
}

public sealed class PostProcessSettingsIntControl : PostProcessSettingsControl<int>
{
    /// <summary>
    /// The setting turns the length into a blur of length squared / 500: 50 gives 5, 135 gives
    /// 36.45.
    /// </summary>
    public void DepthOfField_FocalLength(int length) => volume?.GetSetting<DepthOfField>()?.FocalLength = length;

    protected override bool Set(string entry, int value)
    {
        switch (entry)
        {
            case nameof(DepthOfField_FocalLength): DepthOfField_FocalLength(value); return true;
            default: return false;
        }
    }
}

public sealed class PostProcessSettingsColorControl : PostProcessSettingsControl<Color>
{
    public void AmbientOcclusion_Color(Color color) => volume?.GetSetting<AmbientOcclusion>()?.Color = color;

    public void GrayscaleWithHue_Color(Color color) => volume?.GetSetting<GrayscaleWithHue>()?.Color = color;

    public void SceneColorMask_Color(Color color) => volume?.GetSetting<SceneColorMask>()?.Color = color;

    /// <summary>
    /// A new setter also needs its case here; otherwise its bindings end in the default and are
    /// dropped after one error.
    /// </summary>
    protected override bool Set(string entry, Color value)
    {
        switch (entry)
        {
            case nameof(AmbientOcclusion_Color): AmbientOcclusion_Color(value); return true;
            case nameof(GrayscaleWithHue_Color): GrayscaleWithHue_Color(value); return true;
            case nameof(SceneColorMask_Color): SceneColorMask_Color(value); return true;
            default: return false;
        }
    }
}

public sealed class PostProcessSettingsFloatControl : PostProcessSettingsControl<float>
{
    public void AmbientOcclusion_Intensity(float intensity) => volume?.GetSetting<AmbientOcclusion>()?.Intensity = intensity;

    public void AmbientOcclusion_ThicknessModifier(float thickness) => volume?.GetSetting<AmbientOcclusion>()?.ThicknessModifier = thickness;

    public void Grayscale_Intensity(float intensity) => volume?.GetSetting<Grayscale>()?.Intensity = intensity;

    public void GrayscaleWithHue_Intensity(float intensity) => volume?.GetSetting<GrayscaleWithHue>()?.Intensity = intensity;

    /// <summary>
    /// Changes only the radius of a pass. The number of passes comes from BlurTimes, which starts
    /// at 0 and has no entry here.
    /// </summary>
    public void GaussianBlur_BlurSize(float size) => volume?.GetSetting<GaussianBlur>()?.BlurSize = size;

    protected override bool Set(string entry, float value)
    {
        switch (entry)
        {
            case nameof(AmbientOcclusion_Intensity): AmbientOcclusion_Intensity(value); return true;
            case nameof(AmbientOcclusion_ThicknessModifier): AmbientOcclusion_ThicknessModifier(value); return true;
            case nameof(Grayscale_Intensity): Grayscale_Intensity(value); return true;
            case nameof(GrayscaleWithHue_Intensity): GrayscaleWithHue_Intensity(value); return true;
            case nameof(GaussianBlur_BlurSize): GaussianBlur_BlurSize(value); return true;
            default: return false;
        }
    }
}
