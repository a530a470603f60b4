namespace Quorvel.Config;

/// <summary>What an avatar can wear.</summary>
public sealed class EntityUserImage : ConfigTable<EntityUserImage.Data>
{
    public sealed class Data
    {
        [Field] public string ID = "";
        [Field] public int Model;
        [Field] public List<int> Price = [];
        [Field] public string UnlockStory = "";
        [Field] public string ActivityID = "";

        /// <summary>The name of an <see cref="Config.ActivityType"/>.</summary>
        [Field] public string ActivityType = "";

        [Field] public bool Default;

        /// <summary>The name of a <see cref="UserImagePart"/>.</summary>
        [Field] public string Part = "";

        /// <summary>Of faces: a <see cref="FaceRaceType"/>.</summary>
        [Field] public int Type;
    }
}
