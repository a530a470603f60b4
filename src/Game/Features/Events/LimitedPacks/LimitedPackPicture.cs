namespace Quorvel.UI;

/// <summary>Whatever leads to the limited pack shows the thing that it brings.</summary>
public sealed class LimitedPackPicture : Component
{
    [Field] private Image Picture = null!;

    protected override void OnEnable()
    {
        if (ActivitiesManager.Instance.IsLimitedPackActive() && ActivitiesManager.Instance.LimitedPackPackageConfig is { } row
            && row.ItemList.IndexOf((int)Item.BonusPack) is >= 0 and var place && DataEntityManager.Instance.GetBonusPackIcon(row.ItemCountList[place]) is { } thing)
            Picture.Sprite = thing;
    }
}
