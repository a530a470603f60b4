using Quorvel.UserData;

namespace Quorvel.UI;

public sealed class UIUserImagePurchasePlaneCell : Component
{
    [Field] private Image Image = null!;

    public void Init(EntityUserImage.Data row, UserImagePart part) => UIUserImageImageChooseCell.ShowThumbnail(Image, row, part);
}

/// <summary>Offers what the figure has on and the player doesn't own.</summary>
public sealed class UIUserImagePurchasePlane : Component
{
    /// <summary>The first is the pattern of the others.</summary>
    [Field] private List<UIUserImagePurchasePlaneCell> Cells = [];

    [Field] private UITextLocalization DiamondCount = null!;
    [Field] private SceneObject Content = null!;

    private int TotalCount;
    private Action? CloseCallBack;

    private static UserImageManager Wardrobe => UserImageManager.Instance;

    public void Init()
    {
        RefreshCell();
        DiamondCount.text = $"{TotalCount}";
    }

    public void RefreshCell()
    {
        TotalCount = 0;
        var used = 0;
        foreach (var (part, row) in Wardrobe.ImageCartDic)
        {
            CellList.At(Cells, used++).Init(row, part);
            if (row.Price is [_, var price])
                TotalCount += price;
        }
        CellList.HideFrom(Cells, used);
        Layout.RebuildNow(Content);
    }

    public void RegisterCloseCallBack(Action callBack) => CloseCallBack = callBack;

    /// <summary>All at once. What has no price can only be earned and stays here.</summary>
    public void OnPurchaseBtn()
    {
        if (TellPoor(TotalCount))
            return;
        var bought = Wardrobe.ImageCartDic.Where(static item => UserImageManager.GetTuple(item.Value) is not null).ToDictionary();
        if (bought.Count > 0)
            Wardrobe.RequestPurchasePlayerImageComponents(bought, Wardrobe.CurSelectedModel, Wear, null);
        else
            Wear();

        void Wear()
        {
            Wardrobe.AddImages(bought, Wardrobe.CurSelectedModel);
            Wardrobe.SetCurImages(bought);
            Wardrobe.ClearImageCart();
            TamberEventManager.Raise(new RefreshUserImageBottomChooseEvent());
            Wardrobe.SaveCurImageModel();
            Wardrobe.ClearCurImageModel();
            CloseCallBack?.Invoke();
        }
    }

    /// <summary>What isn't owned is taken off, and the rest is kept as it is worn.</summary>
    public void OnCloseBtn()
    {
        Wardrobe.ClearImageCart();
        Wardrobe.SaveCurImageModel();
        Wardrobe.ClearCurImageModel();
        CloseCallBack?.Invoke();
    }

    /// <returns>False for a player who can pay.</returns>
    internal static bool TellPoor(int price)
    {
        if (!UserImageManager.IsPoor(price))
            return false;
        UIPopCommonWarningMin.CreateView("TIPS_NOT_ENOUGTH_DIAMOND", "", "", "", bSingleButton: true)?.Open();
        return true;
    }
}
