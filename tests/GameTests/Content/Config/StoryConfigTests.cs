using Quorvel.Config;

namespace Fablet.GameTests;

public sealed class StoryConfigTests
{
    [Theory]
    [InlineData(-1, "key_0", "key_Des_0", "rusty")]
    [InlineData(1, "key_1", "key_Des_1", "clean")]
    [InlineData(7, "key_2", "key_Des_2", "rusty")] // its last step has no picture of its own
    public void AThingShowsHowFarItIs(int progress, string name, string description, string icon)
    {
        var key = new StoryConfigItem { _id = "key", _maxProgress = 2, _iconList = ["rusty", "clean"] };
        Assert.Equal((name, description, icon), (key.GetName(progress), key.GetDescription(progress), key.GetIconString(progress)));
    }
}
