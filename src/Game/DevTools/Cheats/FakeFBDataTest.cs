/// <summary>Has a place for made-up data of a social network; there are none.</summary>
public sealed class FakeFBDataTest : Component
{
    public void InitView() { }

    public void RefreshView() { }

    public void ClickFakeFBDataA() { }

    public void ClickFakeFBDataB() { }

    public void ClickFakeFBDataC() { }

    public void ClickDeleteFakeFBData() { }

    public void Close() => Object.SetActive(false);
}
