/*
 * Shows a pooled effect at each tap and lowers the frame rate while no input comes. OnUpdate does
 * both every frame: it first lets NoTouchCheck start or stop the idle timer, then passes a new
 * press to one of two effect pools, chosen by the scene type. The timer field also records that
 * the slow rate is pending or in force, so DisableTouchCheck does nothing when it is null.
 */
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
        var effects = Scene.BaseOrvaneScene.CurrentSceneType == Scene.ESceneType.Story ? circles : hearts;
        effects?.Show(Object.Box.FromScreen(Input.PointerPosition), FxDuration);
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
        // With 15 seconds set, the first idle frame starts the timer and later ones leave it
        // alone; input at second 10 kills it. After it has fired, the field stays set, so 30 FPS
        // is asked for once and the next input restores 60.
        if (Input.IsPointerDown || Input.HasActed)
            DisableTouchCheck();
        else
            idleTimer ??= Tweens.Call(noTouchActionInterval, SystemUtility.Set30FPS).IgnoreTimeScale();
    }

    private sealed class TapEffects(SceneObject template)
    {
        private const int PoolMax = 15;
        private readonly List<SceneObject> pool = [];

        public static TapEffects? From(SceneObject? template)
        {
            template?.SetActive(false);
            return template is null ? null : new TapEffects(template);
        }

        public void Show(Vector2 position, float seconds)
        {
            Trim();
            // Only a hidden effect is reused, so no earlier hide timer can cut the new showing
            // short.
            var effect = pool.Find(other => !other.ActiveSelf);
            if (effect is null)
            {
                effect = template.Instantiate(template.Parent);
                pool.Add(effect);
            }
            effect.LocalPosition = new Vector3(position, 0);
            effect.LocalScale = Vector2.One;
            effect.SetActive(true);
            Tweens.Call(seconds, () => effect.SetActive(false)).OwnedBy(effect);
        }

        /// <summary>Those that show are never taken.</summary>
        private void Trim()
        {
            // Stepping i back after RemoveAt keeps the next entry from being skipped. With 17
            // entries of which three are hidden, two go and the loop stops at 15; with none
            // hidden, the pool stays larger.
            for (var i = 0; i < pool.Count && pool.Count > PoolMax; i++)
                if (!pool[i].ActiveSelf)
                {
                    pool[i].Destroy();
                    pool.RemoveAt(i--);
                }
        }
    }
}
