using System.Collections;
using Quorvel.UI;

/// <summary>A loading screen: a bar that glides after the steps, tips that change, the size of a download.</summary>
public abstract class LoadingBarScreen : Component
{
    protected const float TipChangeTime = 5;
    private const string TIPTEXT_ID = "LOADING_TIPS";

    [Field] protected UITextLocalization? LoadingSize;
    [Field] private UITextLocalization? TipText;
    [Field] private Slider loadingProgress = null!;
    [Field] private Label? loadingProgressTxt;

    /// <summary>For whoever is stuck here.</summary>
    public void OnFeedbackBtn() => WindowManager.Instance?.LoadPanel<UIPopCommonFeedback>(nameof(UIPopCommonFeedback))?.Open();

    /// <summary>The bar is full, and nobody is still writing to us.</summary>
    public bool LoadingCompleted => loadingProgress.Value == 100 && !UIPopCommonFeedback.IsOpening;

    private static int TipsCount => DataEntityManager.Instance.GetKVInt("LoadingTipsCount");

    /// <summary>Seconds in which the bar halves its way to the target.</summary>
    protected abstract float EaseTime { get; }

    protected abstract bool HasEnded { get; }

    /// <summary>Per cent, by the step that runs.</summary>
    protected abstract float TargetProgress { get; }

    /// <summary>Every step of the way is half of the rest; the last one fills the bar.</summary>
    public void LaunchProgressUpdating()
    {
        var isLast = HasEnded;
        var next = isLast ? 100 : (TargetProgress + loadingProgress.Value) / 2;
        // Nothing has begun yet: no time is lost with standing still.
        var glide = loadingProgress.ValueTo(next, next == loadingProgress.Value ? 0 : EaseTime).OwnedBy(this);
        if (!isLast)
            glide.OnComplete(LaunchProgressUpdating);
    }

    /// <summary>Another one every few seconds.</summary>
    public IEnumerator ShowTips()
    {
        while (TipsCount > 0 && TipText is not null)
        {
            TipText.text = $"{TIPTEXT_ID}{Random.Shared.Next(1, Math.Max(2, TipsCount))}";
            yield return Wait.Seconds(TipChangeTime);
        }
    }

    protected void InitProgress()
    {
        loadingProgress.Changed.AddListener(ShowProgress);
        loadingProgress.Value = 0;
        ShowProgress(0);
    }

    /// <summary>Where everything is there already, the loading ends in the frame in which the screen starts: the bar then fills at once.</summary>
    protected IEnumerator StartProgressUpdating()
    {
        yield return Wait.EndOfFrame;
        LaunchProgressUpdating();
    }

    protected void ShowDownload(float process, float total)
    {
        if (LoadingSize is null)
            return;
        LoadingSize.Object.SetActive(true);
        LoadingSize.SetParam("PROCESS", CountText.WithTenths(process));
        LoadingSize.SetParam("TOTAL", CountText.WithTenths(total), refresh: true);
    }

    private void ShowProgress(float value)
    {
        if (loadingProgressTxt is not null)
            loadingProgressTxt.Text = $"{MathF.Ceiling(value)}%";
    }
}
