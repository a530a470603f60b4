namespace Quorvel;

/// <summary>Grows over the edges of the screen, rests there, and leaves when the script removes it.</summary>
public sealed class IceScreen : BorderEffect
{
    private const string ANIM_OUT_NAME = "out";

    /// <summary>Each plays its way in and its rest by itself.</summary>
    [Field] private List<Animator> IceEffect = [];

    /// <summary>Seconds of the way in, which is never cut short, and of the way out.</summary>
    [Field] private float InEffectTime = 1, OutEffectTime = 1;

    private bool isClosing, isComingIn;

    public override void PreDisable()
    {
        if (isClosing)
            return;
        isClosing = true;
        if (isComingIn)
            return;
        PlayOut();
        CallLater(OutEffectTime, () => Object.SetActive(false));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        isClosing = false;
        isComingIn = InEffectTime > 0;
        if (isComingIn)
            CallLater(InEffectTime, () =>
            {
                isComingIn = false;
                if (isClosing)
                    PlayOut();
            });
    }

    private void PlayOut() => IceEffect.ForEach(static cell => cell.Play(ANIM_OUT_NAME));
}
