namespace Quorvel.Config;

/// <summary>The goods of the store.</summary>
public sealed class EntityStoreInfo : ConfigTable<EntityStoreInfo.Data>
{
    public sealed class Data
    {
        /// <summary>The game's own name for it.</summary>
        [Field] public string ProductId = "";

        [Field] public string Name = "";
        [Field] public int Position;
        [Field] public int Type;

        /// <summary>Cents.</summary>
        [Field] public int PriceUSD;

        [Field] public int PriceOff;
        [Field] public List<int> ItemList = [];
        [Field] public List<int> ItemCountList = [];
        [Field] public List<int> FirstItemCountList = [];

        /// <summary>Its name at the app store.</summary>
        [Field] public string ProductIdChannel = "";

        [Field] public bool Enabled;
        [Field] public int Times;
        [Field] public bool FirstSwitch;
        [Field] public bool FullTicket;
        [Field] public string Desc = "";
        [Field] public string Tag = "";
        [Field] public string FirstTag = "";
        [Field] public bool WCEnabled;
        [Field] public List<int> ExtraReward = [];
        [Field] public string WCTip = "";
    }
}
