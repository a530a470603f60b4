using Quorvel.CoreUtil;
using Quorvel.Spine;

namespace Quorvel.Effect;

/// <summary>Plays a clip that fills the screen. Raises <see cref="CGEndEvent"/> when the story may go on, and goes when it is over.</summary>
public sealed class CGPlayer : Component
{
    private const float SceneSize = 10.24f, CharacterSize = 9.6f;
    private const float Depth = -30;

    [Field] private PlayableDirector? _playableDirector;
    [Field] private Camera? _camera;

    /// <summary>The clip goes at its end.</summary>
    [Field] private bool _autoKillOnComplete = true;

    /// <summary>Seconds before the end at which the story may go on.</summary>
    [Field] private float _unlockAdvanceTime;

    /// <summary>The clip goes as soon as the story may go on.</summary>
    [Field] private bool _autoKillOnUnlock;

    private LinePlayCG? line;
    private bool unlocked;

    /// <summary>Comes right after the clip was made, before it starts.</summary>
    public void Init(LinePlayCG lpcg) => line = lpcg;

    protected override void OnCreate()
    {
        Object.SetLayerRecursively(LayerMaskUtil.LayerCG);
        if (_camera is null)
            return;
        _camera.Clear = CameraClear.Depth;
        _camera.LayerMask = 1 << LayerMaskUtil.LayerCG;
        _camera.Depth = Depth;
        if (_camera.Size != SceneSize)
            _camera.Size = CharacterSize;
    }

    protected override void OnEnable()
    {
        _playableDirector ??= Get<PlayableDirector>();
        _unlockAdvanceTime = Math.Clamp(_unlockAdvanceTime, 0, _playableDirector?.Duration ?? 0);
    }

    protected override void OnStart()
    {
        _playableDirector?.Play(WrapMode.Hold);
        if (line is null || line.CGType == CrossType.Empty)
            return;
        AdjustSkin(line.GetCGName(), CharacterSlots.DefaultParam, line.CGType);
        AdjustSkin(line.GetCGOtherName(), CharacterSlots.OtherParam, line.CGType);
    }

    protected override void OnUpdate()
    {
        var left = _playableDirector is { } film ? film.Duration - film.Time : 0;
        if (left <= _unlockAdvanceTime && !unlocked)
        {
            Unlock();
            if (_autoKillOnUnlock)
            {
                Object.Destroy();
                return;
            }
        }
        if (left <= 0 && _autoKillOnComplete)
            Object.Destroy();
    }

    /// <summary>Whatever becomes of the clip, the story doesn't wait for it for ever.</summary>
    protected override void OnDestroy()
    {
        if (!unlocked)
            Unlock();
    }

    /// <summary>Gives the figures of the picture the character's present look.</summary>
    /// <param name="param">Which of their slots are the character's.</param>
    public void AdjustSkin(string? charName, string param, CrossType type) => SkeletonDresser.AdjustSkin(Object, charName, param, type);

    private void Unlock()
    {
        unlocked = true;
        TamberEventManager.Raise(new CGEndEvent());
    }
}
