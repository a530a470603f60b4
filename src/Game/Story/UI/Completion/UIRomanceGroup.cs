/// <summary>Who came closer: a bar for each character that the chapter counts.</summary>
public sealed class UIRomanceGroup : Component
{
    [Field] private SceneObject progressContent = null!;
    [Field] private UIIntimacyProgress progressBarTemplate = null!;

    private readonly List<UIIntimacyProgress> intimacyProgressBars = [];

    /// <param name="chapter">The chapter whose changes show.</param>
    /// <param name="inDelay">Seconds until the bars come in.</param>
    /// <param name="growDelay">Seconds until they grow.</param>
    public void Init(ChapterConfig? chapterConfig, ChapterData? chapter, float inDelay, float growDelay)
    {
        progressBarTemplate.Object.SetActive(false);
        foreach (var character in chapterConfig?._ChapterData ?? [])
            if (character.type == AttributeType.Intimacy)
                InitIntimacyProgressBar(character, chapter, growDelay);
        SortProgress();
        // A heading alone would say that nobody did.
        Object.SetActive(intimacyProgressBars.Count > 0);
        Tweens.Call(inDelay, PlayAllProgressBarsIn).For(Object);
    }

    private void InitIntimacyProgressBar(ChapterConfig.CharacterData character, ChapterData? chapter, float growDelay)
    {
        var (before, now) = UIProgressViewModern.ValuesOf(character._name, chapter);
        var bar = progressBarTemplate.Instantiate(progressContent);
        bar.Object.Name = character._name;
        bar.Init(new IntimacyProgressData(character._name, before, now, character._maxValue, character._tempName), growDelay);
        intimacyProgressBars.Add(bar);
    }

    private void SortProgress()
    {
        intimacyProgressBars.Sort();
        foreach (var bar in intimacyProgressBars)
            bar.Object.SetAsLastSibling();
    }

    private void PlayAllProgressBarsIn()
    {
        foreach (var bar in intimacyProgressBars)
            bar.PlayInAnim();
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_IntimacyRankIn");
    }
}
