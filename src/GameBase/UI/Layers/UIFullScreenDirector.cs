using System.Numerics;

namespace Quorvel.UI;

/// <summary>Draws a small effect where the player taps, and saves power while nobody touches the screen, the wheel or a key.</summary>
public sealed class UIFullScreenDirector : Component
{
    [Field] private SceneObject? ScreenClickFxHeart;
    [Field] private SceneObject? ScreenClickFxCircle;
    [Field] private float FxDuration = 0.6f;
    [Field] private float noTouchActionInterval = 15;

    private TapEffects? hearts, circles;
    private Tween? idleTimer;

    protected override void OnStart()
    {
        hearts = TapEffects.From(ScreenClickFxHeart);
        circles = TapEffects.From(ScreenClickFxCircle);
    }

    protected override void OnUpdate()
    {
        NoTouchCheck();
        if (!Input.WasPointerPressed)
            return;
        var position = Object.Box.FromScreen(Input.PointerPosition);
        if (Upstairs.Game.Scene == Scene.ESceneType.Story)
            ShowClickFxCircle(position);
        else
            ShowClickFxHeart(position);
    }

    public void ShowClickFxHeart(Vector2 pos) => CloseFxTween(hearts?.Show(pos));

    public void ShowClickFxCircle(Vector2 pos) => CloseFxTween(circles?.Show(pos));

    /// <summary>Destroys effects beyond the fifteen that are kept. Those that show stay.</summary>
    public void ClearFxHeartPool() => hearts?.Trim();

    public void ClearFxCirclePool() => circles?.Trim();

    /// <summary>Hides an effect when it has played.</summary>
    public void CloseFxTween(SceneObject? fx)
    {
        if (fx is not null)
            Tweens.Call(FxDuration, () => fx.SetActive(false)).OwnedBy(fx);
    }

    /// <summary>A touch counts, or the lobby has ended its loading: full speed again.</summary>
    public void DisableTouchCheck()
    {
        if (idleTimer is null)
            return;
        idleTimer.Kill();
        idleTimer = null;
        SystemUtility.Set60FPS();
    }

    private void NoTouchCheck()
    {
        if (Input.IsPointerDown || Input.HasActed)
            DisableTouchCheck();
        else
            idleTimer ??= Tweens.Call(noTouchActionInterval, OnNoTouchAction).IgnoreTimeScale();
    }

    private static void OnNoTouchAction() => SystemUtility.Set30FPS();

    private sealed class TapEffects(SceneObject template)
    {
        private const int PoolMax = 15;
        private readonly List<SceneObject> pool = [];

        public static TapEffects? From(SceneObject? template)
        {
            template?.SetActive(false);
            return template is null ? null : new TapEffects(template);
        }

        public SceneObject Show(Vector2 position)
        {
            Trim();
            var effect = pool.Find(other => !other.ActiveSelf);
            if (effect is null)
            {
                effect = template.Instantiate(template.Parent);
                pool.Add(effect);
            }
            effect.LocalPosition = new Vector3(position, 0);
            effect.LocalScale = Vector2.One;
            effect.SetActive(true);
            return effect;
        }

        public void Trim()
        {
            for (var i = 0; i < pool.Count && pool.Count > PoolMax; i++)
                if (!pool[i].ActiveSelf)
                {
                    pool[i].Destroy();
                    pool.RemoveAt(i--);
                }
        }
    }
}
