using Quorvel;
using Quorvel.UI;

/// <summary>The prompt in a dialogue box, the options below it, and an advert that makes them cheaper where there is one.</summary>
public sealed class UIMainChoiceModern : UIDefaultMainChoice
{
    [Field] private Button AdsButton = null!;
    [Field] private UIDialogBoxModern dialogBox = null!;
    [Field] private SceneObject Root = null!;

    private int watchedAds;

    /// <summary>The buttons on screen that adverts make cheaper.</summary>
    private IEnumerable<UIChoiceBtnModern> Reducible => buttons.Take(ButtonCount).Where((button, i) => buttonContainers[i].ActiveSelf && button.AdsSteps > 0);

    public override SceneObject? Question => dialogBox.Object.Find("Panel");

    private int AdsSteps => Reducible.Select(static button => button.AdsSteps).DefaultIfEmpty().Max();

    public override void Init(LineGroupChoice lgc)
    {
        base.Init(lgc);
        Root.Name = "Root_" + lgc.Tag;
        watchedAds = 0;
        AdsButton.Object.SetActive(false);
        FitButtons(Root);
        dialogBox.IsOpenScreenBtn = false;
        dialogBox.Init(lgc.PromptLine!, isRefresh: true);
        dialogBox.SetOnCompleteCallback(ShowOptions);
        dialogBox.SetLockScreenWhenTypingText(true);
        dialogBox.Open();
        Layout.RebuildNow(Root);
        UIAttributePopup.LeaveReadable(Question!);
    }

    public override void OnContinueStory(int index)
    {
        AdsButton.Object.SetActive(false);
        base.OnContinueStory(index);
    }

    protected override void OnCreate() => AdsButton.Clicked.AddListener(OfferAds);

    private void ShowOptions() => DODelay(GlobalSettings.Current.delayPlayChoiceAnimation, () =>
    {
        Object.SetActive(true);
        PlayButtonShowAnimation();
        AdsButton.Object.SetActive(AdsSteps > 0);
    });

    private void OfferAds()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopStoryChoiceAds>(nameof(UIPopStoryChoiceAds)) is not { } offer)
            return;
        offer.ChangeDescType(Reducible.First().AdsType, watchedAds + 1, AdsSteps);
        offer.CallbackWatchAdsSuccess = () => AdsButton.Object.SetActive(++watchedAds < AdsSteps);
        offer.Open();
    }
}
