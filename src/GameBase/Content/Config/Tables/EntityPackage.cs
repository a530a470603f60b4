namespace Quorvel.Config;

/// <summary>Offers of several goods at once.</summary>
public sealed class EntityPackage : ConfigTable<EntityPackage.Data>
{
    public sealed class Data
    {
        /// <summary>The game's own name for it.</summary>
        [Field] public string ProductId = "";

        [Field] public string Name = "";

        /// <summary>The lowest is offered first.</summary>
        [Field] public int Order;

        [Field] public int Type;

        /// <summary>Cents.</summary>
        [Field] public int PriceUSD;

        [Field] public float Time;
        [Field] public List<int> ItemList = [];
        [Field] public List<int> ItemCountList = [];

        /// <summary>Its name at the app store.</summary>
        [Field] public string ProductIdGP = "";

        [Field] public string ProductIdAS = "";
        [Field] public bool Enabled;
        [Field] public string Desc = "";
        [Field] public string Tag = "";
        [Field] public string ProductIdAM = "";
        [Field] public bool WCEnabled;
        [Field] public List<int> ExtraReward = [];
        [Field] public string WCTip = "";
    }
}
