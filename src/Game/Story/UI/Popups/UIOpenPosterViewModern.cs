/// <summary>A character's poster over the whole screen. A tap closes it and ends the line.</summary>
public sealed class UIOpenPosterViewModern : UITappedView
{
    [Field] private Image _poster = null!;

    public LineOpenPoster? _LinePoster { get; set; }

    public override void Open()
    {
        var (line, director) = (_LinePoster!, StoryDirector.Instance);
        var name = $"{director.StoryCode}_{line.CharName}";
        if (director.IsGenderChooseCharacter(line.CharName))
            name += "_" + director.GetCharacterGender(line.CharName);
        name += "_" + director.SDM.GetCharRace(line.CharName);
        if (!string.IsNullOrEmpty(line.FileName))
            name += "_" + line.FileName;
        _poster.Sprite = ResourcesAsset.Load<Sprite>(ResourcesRoute.CharPoster(director.StoryCode, name));
        _poster.Enabled = _poster.Sprite is not null;
        Object.SetActive(true);
        WaitForTap(Close);
    }

    public override void Close()
    {
        // Two quick taps are one.
        if (!this.Alive())
            return;
        Object.Destroy();
        _LinePoster!.EndExecute();
    }
}
