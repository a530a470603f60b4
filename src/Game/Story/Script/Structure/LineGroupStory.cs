using Quorvel;

/// <summary>"*Start" to "*Finish": the chapter. Its end is the chapter's end, after an advert if there is one.</summary>
public sealed class LineGroupStory(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupStory;

    public override void PreExitGroup()
    {
        DisplayManager.ClearTapAction();
        var advert = MonetizationInterstitial.Create(EPlacement.FinishChapter);
        advert.OnVideoClosedEvent += Director.EndChapter;
        advert.OnVideoFailedEvent += Director.EndChapter;
        advert.ClickAd();
    }
}
