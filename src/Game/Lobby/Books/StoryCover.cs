using Quorvel.Assets;

namespace Quorvel.UI;

/// <summary>A cover that always stands in its view. It gets its title in the player's language.</summary>
public sealed class StoryCover : Component
{
    [Field] private string story = "";

    protected override void OnEnable()
    {
        if (ResourcesWrapper.LoadStoryCard(story, fallbackDefault: false) is { } cover)
            Get<Image>()!.Sprite = cover;
    }
}
