using Quorvel.UserData;

/// <summary>Gives a list of things as one: the server adds the money, and only with its answer come the rest and whatever the caller records.</summary>
internal static class ItemGrant
{
    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <param name="name">What is given: asked for once more, the server adds nothing.</param>
    /// <param name="onGiven">Records it. Saved together with the things.</param>
    /// <param name="lastCardEnd">For diamond cards, else -1.</param>
    public static void Give(List<ItemGroup> items, string name, ItemSource source, Action onGiven, Action? onFailed = null, long lastCardEnd = -1)
    {
        Player.AddItems(Sum(Item.Diamond), Sum(Item.Ticket), Sum(Item.Coin), false, name, lastCardEnd, (_, _, _) =>
        {
            foreach (var item in items)
                Keep(item, source);
            onGiven();
        }, onFailed, source);

        int Sum(Item kind) => items.Where(item => item.ItemId == (int)kind).Sum(static item => item.ItemCount);
    }

    private static void Keep(ItemGroup item, ItemSource source)
    {
        switch ((Item)item.ItemId)
        {
            case Item.BonusPack:
                Player.AddBonusPacks([item]);
                break;
            case Item.JigsawCoin:
                Player.SetPuzzleCoinData(item.ItemCount, true, source.ToString(), source == ItemSource.res_purchase);
                break;
            case Item.Avatar:
                Player.ObtainAvatar(item.ItemCount);
                break;
            case Item.AvatarFrame:
                Player.ObtainAvatarFrame(item.ItemCount);
                break;
        }
    }
}
