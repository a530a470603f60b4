using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The goods of one page. The template has the first cell, the others are copies of it.</summary>
public sealed class UIStoreNormalGroup : Component
{
    private const int InRow = 2;

    [Field] private List<UIStoreNormalPackage> Packages = [];

    public int Count { get; private set; }

    public void SetPackage(EntityStoreInfo.Data row, Sprite? icon)
    {
        if (Count == Packages.Count)
            Packages.Add(Packages[0].Instantiate(Object));
        Packages[Count++].Show(row, icon);
    }

    public void RefreshLocalizedPrice()
    {
        foreach (var cell in Packages.Take(Count))
            cell.RefreshLocalizedPrice();
    }

    /// <summary>Row by row.</summary>
    public Tween ShowGroupIn(float interval, float delay)
    {
        var rows = new Sequence();
        for (var i = 0; i < Count; i++)
        {
            var cell = Packages[i];
            rows.InsertCallback(delay + i / InRow * interval, () => cell.Anim.Object.SetActive(true));
        }
        return rows;
    }

    public void ShowGroupOut()
    {
        foreach (var cell in Packages)
            cell.Anim.Object.SetActive(false);
    }

    /// <summary>The cells stay for the next time.</summary>
    public void Clear()
    {
        Count = 0;
        foreach (var cell in Packages)
            cell.Object.SetActive(false);
    }
}

/// <summary>One thing for sale: what one gets, and its price on the button.</summary>
public sealed class UIStoreNormalPackage : Component
{
    /// <summary>Comes in when its object is switched on.</summary>
    [Field] public Animator Anim = null!;

    [Field] private SceneObject Tag = null!;
    [Field] private UITextLocalization TagText = null!;
    [Field] private UITextLocalization Price = null!;
    [Field] private Image Icon = null!;
    [Field] private Label GainCount = null!;

    /// <summary>What it is otherwise, while the first purchase brings more.</summary>
    [Field] private Label OriginalCount = null!;

    /// <summary>With the price, and the rest of the card.</summary>
    [Field] private Button PackageButton1 = null!, PackageButton2 = null!;

    private string product = "";

    public void Show(EntityStoreInfo.Data row, Sprite? icon)
    {
        Object.SetActive(true);
        product = row.ProductIdChannel;
        var isFirst = row.FirstSwitch && PlayerDataManager.Instance.IsFirstStorePay(row.ProductId);
        GainCount.Text = Number(isFirst ? row.FirstItemCountList : row.ItemCountList);
        OriginalCount.Text = Number(row.ItemCountList);
        OriginalCount.Object.SetActive(isFirst);
        var tag = isFirst ? row.FirstTag : row.Tag;
        Tag.SetActive(tag.Length > 0);
        TagText.text = tag;
        Icon.Sprite = icon;
        RefreshLocalizedPrice();
        foreach (var button in (Button[])[PackageButton1, PackageButton2])
        {
            button.Clicked.RemoveAllListeners();
            button.Clicked.AddListener(() => UIPopStore.OnPackage(row.ProductId));
        }
    }

    public void RefreshLocalizedPrice() => StorePrice.Show(Price, product);

    private static string Number(List<int> counts) => CountText.Of(counts.FirstOrDefault());
}
