using Quorvel;

/// <summary>"*Start" to "*Finish": the chapter. Its end is the chapter's end, after an advert if there is one.</summary>
public sealed class LineGroupStory(LineComponent? parent = null) : TracelessGroup(parent)
{
    public override LineType Type => LineType.GroupStory;

    public override void PreExitGroup()
    {
        DisplayManager.ClearTapAction();
        // Who doesn't wait for the advert may be in another chapter by then.
        var end = DisplayManager.InThisReading(Director.EndChapter);
        var advert = MonetizationInterstitial.Create(EPlacement.FinishChapter);
        advert.OnVideoClosedEvent += end;
        advert.OnVideoFailedEvent += end;
        advert.ClickAd();
    }
}
