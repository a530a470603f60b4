namespace Quorvel.Config;

/// <summary>What collecting points in the puzzle event brings.</summary>
public sealed class EntityActivityJigsawRewards : ConfigTable<EntityActivityJigsawRewards.Data>
{
    public sealed class Data
    {
        [Field] public string ActivityID = "";
        [Field] public List<int> RewardPoints = [];
        [Field] public List<ItemData> Rewards = [];
    }

    /// <summary>Written as "2:50", item and count, with "+" before more.</summary>
    public sealed class ItemData
    {
        public List<int> ItemId { get; } = [];
        public List<int> ItemCount { get; } = [];

        /// <exception cref="FormatException">It is written otherwise.</exception>
        public static ItemData Parse(string text)
        {
            var data = new ItemData();
            foreach (var item in text.Split('+'))
            {
                if (item.Split(':') is not [var id, var count] || !int.TryParse(id, out var idNumber) || !int.TryParse(count, out var countNumber))
                    throw new FormatException($"\"{text}\" is no reward such as 2:50+1:1");
                data.ItemId.Add(idNumber);
                data.ItemCount.Add(countNumber);
            }
            return data;
        }
    }
}
