namespace Quorvel.Config;

/// <summary>Texts in all languages. An empty cell means: the English one.</summary>
public sealed class EntityLocalization : ConfigTable<EntityLocalization.Data>
{
    public sealed class Data
    {
        [Field] public string ID = "";
        [Field] public string En = "";
        [Field] public string Hans = "";
        [Field] public string Hant = "";
        [Field] public string Fr = "";
        [Field] public string De = "";
        [Field] public string Ru = "";

        /// <summary>Spanish.</summary>
        [Field] public string L1 = "";

        /// <summary>Portuguese.</summary>
        [Field] public string L2 = "";

        /// <summary>Italian.</summary>
        [Field] public string L3 = "";

        /// <summary>Dutch.</summary>
        [Field] public string L4 = "";

        /// <summary>Swedish.</summary>
        [Field] public string L5 = "";

        [Field] public string Nb = "";
        [Field] public string Da = "";

        /// <summary>Those that are there, English first.</summary>
        internal IEnumerable<string> AllTexts =>
            new[] { En, Hans, Hant, Fr, De, Ru, L1, L2, L3, L4, L5, Nb, Da }.Where(static text => !string.IsNullOrEmpty(text));
    }
}
