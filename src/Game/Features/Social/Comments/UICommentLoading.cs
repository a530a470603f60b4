using System.Collections;

namespace Quorvel.UI;

/// <summary>Says that something is on its way, unless it comes soon.</summary>
public sealed class UICommentLoading : Component
{
    /// <summary>Catches taps.</summary>
    [Field] private SceneObject BlockImage = null!;

    [Field] private SceneObject Content = null!;

    /// <summary>Seconds until it shows.</summary>
    [Field] private float WaitTime = 0.5f;

    private Routine? _WaitCoroutine;

    public void SetStatus(bool open, bool block)
    {
        BlockImage.SetActive(block);
        if (open)
        {
            _WaitCoroutine ??= StartRoutine(ShowLater());
            return;
        }
        _WaitCoroutine?.Stop();
        _WaitCoroutine = null;
        Content.SetActive(false);
    }

    protected override void OnDisable() => _WaitCoroutine = null;

    private IEnumerator ShowLater()
    {
        yield return Wait.Seconds(WaitTime);
        Content.SetActive(true);
        _WaitCoroutine = null;
    }
}
