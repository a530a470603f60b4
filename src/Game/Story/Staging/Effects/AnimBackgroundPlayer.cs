using Quorvel.Spine;

/// <summary>A moving background that stands in for the usual one while a block is read.</summary>
public sealed class AnimBackgroundPlayer : Component
{
    private const string OutState = "out";

    /// <summary>Seconds that the story waits for the background to come, to go, and to change its state.</summary>
    [Field] private float InTime = 0.2f, OutTime = 0.2f, IdleTime = 0.2f;

    private LineGroupAnim? group;

    private Animator? Animator => Get<Animator>();

    public void Open(LineGroupAnim lineGroupAnim, Action? action, bool isInstant)
    {
        group = lineGroupAnim;
        Object.SetActive(true);
        Wait(isInstant ? 0 : InTime, action);
    }

    public void PlayState(string statename, Action? action, bool isInstant)
    {
        Animator?.Play(statename);
        Wait(isInstant ? 0 : IdleTime, action);
    }

    /// <summary>Calls back at once and destroys itself when it has faded.</summary>
    public void Close(Action? exit)
    {
        Animator?.Play(OutState);
        Wait(OutTime, Object.Destroy);
        exit?.Invoke();
    }

    protected override void OnStart()
    {
        if (group is not { AnimType: not CrossType.Empty } dressed)
            return;
        AdjustSkin(dressed.Name, CharacterSlots.DefaultParam, dressed.AnimType);
        AdjustSkin(dressed.Name2, CharacterSlots.OtherParam, dressed.AnimType);
    }

    /// <summary>Gives the figures of the picture the character's present look.</summary>
    /// <param name="param">Which of their slots are the character's.</param>
    public void AdjustSkin(string? charName, string param, CrossType type) => SkeletonDresser.AdjustSkin(Object, charName, param, type);

    private void Wait(float seconds, Action? action) => new Sequence().For(Object).AppendInterval(seconds).OnComplete(() => action?.Invoke());
}
