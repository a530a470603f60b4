using Quorvel.UI;

/// <summary>How close somebody has come to the reader's character: now, and before the chapter.</summary>
/// <param name="TempName">Shown in place of the name that the reader gave; may be empty.</param>
public sealed record IntimacyProgressData(string CharacterIDName, int OldValue, int CurValue, int MaxValue, string TempName)
{
    /// <summary>As the character looks by now. Null when there is no such picture.</summary>
    public Sprite? GetAvatarSprite()
    {
        var director = StoryDirector.Instance;
        // Not everybody who comes closer has a figure.
        if (!ResourcesAsset.Has<CharacterComponents>(ResourcesRoute.CharConfig(director.StoryCode, director.SDM.GetGenderCharacterName(CharacterIDName))))
            return null;
        var face = StoryDisplayManager.Instance.CharManager.GetCurrentAppearanceData(CharacterIDName, initIfNotExists: false)?.CurFace;
        director.SDM.TryGetCharacterGender(CharacterIDName, out var gender);
        var name = string.IsNullOrEmpty(gender) ? $"{CharacterIDName}_{face}" : $"{CharacterIDName}_{gender}_{face}";
        var path = ResourcesRoute.IntimacyProgressAvatar(director.StoryCode, name);
        return ResourcesAsset.Has<Sprite>(path) ? ResourcesAsset.Load<Sprite>(path) : null;
    }
}

/// <summary>The bar of one character, which grows from the old value to the new one.</summary>
public sealed class UIIntimacyProgress : Component, IComparable<UIIntimacyProgress>
{
    /// <summary>Hidden until the bar comes in.</summary>
    [Field] private SceneObject Anim = null!;

    [Field] private UITextLocalization nameText = null!, progressText = null!;
    [Field] private Slider progressBar = null!;
    [Field] private Image headImage = null!;

    /// <summary>Seconds for the whole bar.</summary>
    [Field] private float growTime = 2;

    /// <summary>0 for who stayed where they were: these stand last.</summary>
    private float curPercent;

    public void Init(IntimacyProgressData data, float delay)
    {
        Object.SetActive(true);
        Anim.SetActive(false);
        nameText.ShowWords(GetAttrName(data));
        headImage.Sprite = data.GetAvatarSprite();
        headImage.Enabled = headImage.Sprite is not null;
        var most = Math.Max(data.MaxValue, 1);
        progressBar.Max = most;
        SetTextValue(data.OldValue);
        SetCurValue(data.OldValue);
        if (data.CurValue == data.OldValue)
            return;
        curPercent = (float)data.CurValue / most;
        var from = progressBar.Value;
        var shown = from;
        new Sequence().AppendInterval(delay)
            .Append(Tween.Float(() => shown, Grow, data.CurValue, growTime * Math.Min(1, MathF.Abs(data.CurValue - from) / most)))
            .OnComplete(() => SetTextValue(data.CurValue)).For(Object);

        void Grow(float value)
        {
            SetCurValue(shown = value);
            SetTextValue(MathF.Ceiling(value));
        }
    }

    public void SetTextValue(float value) => progressText.ShowWords(Math.Max(value, 0).ToString("0"));

    public void SetCurValue(float value) => progressBar.Value = Math.Clamp(value, 0, progressBar.Max);

    public void PlayInAnim() => Anim.SetActive(true);

    /// <summary>The highest come first.</summary>
    public int CompareTo(UIIntimacyProgress? other) => other is null ? -1 : other.curPercent.CompareTo(curPercent);

    private static string GetAttrName(IntimacyProgressData data) => data.TempName != "" ? data.TempName : SpeakerName.Of(data.CharacterIDName);
}
