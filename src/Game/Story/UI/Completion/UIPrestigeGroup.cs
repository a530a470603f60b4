using Quorvel.UI;

/// <summary>How well the reader's character is thought of.</summary>
public sealed class UIPrestigeGroup : Component
{
    [Field] private UITextLocalization progressText = null!;
    [Field] private Slider progressBar = null!;

    /// <summary>Seconds for each point, and for the whole way at most.</summary>
    [Field] private float growTime = 2, longestTime = 3;

    public void SetProgress(int cur, int old, int max, float inDelay)
    {
        progressBar.Max = Math.Max(max, 1);
        (old, var target) = (Math.Min(max, old), Math.Min(max, cur));
        Show(old);
        if (target != old)
            new Sequence().AppendInterval(inDelay)
                .Append(Tween.Float(() => progressBar.Value, Show, target, Math.Min(longestTime, growTime * Math.Abs(target - old)))).For(Object);
    }

    private void Show(float value)
    {
        progressBar.Value = value;
        progressText.ShowWords(MathF.Ceiling(value).ToString("0"));
    }
}
