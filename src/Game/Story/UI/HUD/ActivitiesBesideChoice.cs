using Quorvel;

/// <summary>While a reader chooses, activities show ways to more diamonds, and the coins that a choice may bring.</summary>
internal static class ActivitiesBesideChoice
{
    public static void Show()
    {
        TamberEventManager.Raise(new ShowReadingRewardBtnEvent());
        TamberEventManager.Raise(new ShowPiggyBankBtnEvent());
        if (ActivitiesManager.Instance.IsPuzzleActive())
            TamberEventManager.Raise(new ShowJigsawCoinStatusEvent());
    }

    public static void Hide()
    {
        TamberEventManager.Raise(new HideReadingRewardBtnEvent());
        TamberEventManager.Raise(new HidePiggyBankBtnEvent());
        TamberEventManager.Raise(new HideJigsawCoinStatusEvent());
    }
}
