/// <summary>Its camera shows this texture in place of what it sees.</summary>
public sealed class RenderReplacement : Component
{
    [Field] private Texture? _Replacement;
    private ReplacementEffect? effect;

    protected override void OnEnable()
    {
        if (_Replacement.Alive())
            Get<Camera>()?.AddEffect(effect = new ReplacementEffect(_Replacement));
    }

    protected override void OnDisable()
    {
        if (effect is not null)
            Get<Camera>()?.RemoveEffect(effect);
        effect = null;
    }
}
