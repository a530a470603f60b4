using Quorvel;
using Server.Models.Request;

// What is tried on and not owned, and buying it.
public sealed partial class UserImageManager
{
    /// <summary>At most one thing for each part.</summary>
    public Dictionary<UserImagePart, EntityUserImage.Data> ImageCartDic { get; } = [];

    public void SetImageCart(UserImagePart part, string name)
    {
        if (Tables.GetUserImageInfo(part, name) is not { } row)
            return;
        if (!HasLock(row) || IsImageUnlock(name, CurSelectedModel, part))
            DeleteImageCart(part);
        else
            SetImageCart(part, row);
    }

    public void SetImageCart(UserImagePart part, EntityUserImage.Data? row)
    {
        if (row is not null)
            ImageCartDic[part] = row;
    }

    public void DeleteImageCart(UserImagePart part) => ImageCartDic.Remove(part);

    public void ClearImageCart() => ImageCartDic.Clear();

    /// <summary>Takes these things out of the cart, as far as they are still in it.</summary>
    public void DealImageCart(IReadOnlyDictionary<UserImagePart, EntityUserImage.Data> items)
    {
        foreach (var (part, row) in items)
            if (ImageCartDic.GetValueOrDefault(part) == row)
                DeleteImageCart(part);
    }

    /// <summary>False also when the answer to an earlier try was lost: these things may be paid already, and only the server knows.</summary>
    public static bool IsPoor(int price) => Player.Diamond < price && !RequestManager.Instance.MayBeDone<RqPurchasePlayerImageComponents>();

    /// <summary>Pays for things. It is the caller who gives them to the player.</summary>
    public void RequestPurchasePlayerImageComponents(IReadOnlyDictionary<UserImagePart, EntityUserImage.Data> items, string model, Action? onSuccess, Action? onFailed)
    {
        var names = GetImageNameString(items);
        var price = items.Values.Sum(static row => GetTuple(row)?.Price ?? 0);
        Player.PayForImages(price, names, Send, () =>
        {
            AnalyticsUtility.RewardGet("", "customize_name", (int)Item.BonusPack, items.Count, 0, names);
            onSuccess?.Invoke();
        }, onFailed);

        void Send(Action<AssetModule?> done, Action failed) => RequestManager.Instance.PurchasePlayerImageComponents(
            model, Of(UserImagePart.AppearanceFace), Of(UserImagePart.AppearanceHair), Of(UserImagePart.Outfit),
            AccessoryParts.Where(items.ContainsKey).ToDictionary(static part => part.ToString(), Of), Of(UserImagePart.Background),
            reply => done(reply.AssetModule), failed);

        (string, int)? Of(UserImagePart part) => items.TryGetValue(part, out var row) ? GetTuple(row) : null;
    }

    /// <summary>Null for what isn't sold.</summary>
    public static (string Id, int Price)? GetTuple(EntityUserImage.Data row) => row.Price.Count >= 2 ? (row.ID, row.Price[1]) : null;

    public static string GetImageNameString(IReadOnlyDictionary<UserImagePart, EntityUserImage.Data> items) =>
        string.Concat(items.Select(static item => $"{item.Key}_{item.Value.ID}; "));
}
