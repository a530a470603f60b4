/// <summary>Shows one of several effects at a time, with pauses.</summary>
public sealed class FXRandomChoose : Component
{
    [Field] private List<SceneObject> FXList = [];

    /// <summary>Seconds for which one shows, and until the next.</summary>
    [Field] private float FXDuration = 1, IntervalTime = 1;

    private Tween? tween;

    protected override void OnEnable() => ShowRandomFX();

    protected override void OnDisable() => tween?.Kill();

    private void ShowRandomFX()
    {
        if (FXList.Count == 0)
            return;
        FXList.ForEach(static effect => effect.SetActive(false));
        var chosen = FXList[Random.Shared.Next(FXList.Count)];
        chosen.SetActive(true);
        tween = new Sequence().For(this).AppendInterval(FXDuration).AppendCallback(() => chosen.SetActive(false))
            .AppendInterval(IntervalTime).OnComplete(ShowRandomFX);
    }
}
