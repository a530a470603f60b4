using Quorvel.Config;

namespace Fablet.GameTests;

public class ConditionTests
{
    [Theory]
    [InlineData("", true)]
    [InlineData("Courage>=3", true)]
    [InlineData("Courage > 3", false)]
    [InlineData("Name == Anna", true)]
    [InlineData("Missing < 1", true)]
    [InlineData("HasItem key", true)]
    [InlineData("HasItem key AND Courage > 9 OR Courage == 3", true)] // OR binds tighter
    [InlineData("Courage > 9 OR HasItem key AND Courage > 9", false)]
    [InlineData("HasInventory lamp AND InventoryCount>=1", true)]
    [InlineData("InventoryCount > 1", false)]
    [InlineData("GenderLeo==F", true)]
    [InlineData("Gender Leo == M", false)]
    [InlineData("IsWearing gown", false)]
    // What cannot be understood is not met, and stops nobody.
    [InlineData("Courage = 3", false)]
    [InlineData("InventoryCount", false)]
    [InlineData("HasItemkey", false)]
    public void ConditionsAreDecided(string condition, bool isMet)
    {
        using var chapter = new Chapter();
        StoryDirector.Instance.StoryConfig = new StoryConfig
        {
            _GenderConfig = new StoryGenderConfig { ChooseGender = true, Character = [new GenderChooseCharacter { Name = "Leo" }] },
        };
        chapter.Progress.SetAttribute("Courage", 3);
        chapter.Progress.SetAttribute("Name", "Anna");
        chapter.Progress.SetAttribute("key", 1);
        chapter.Progress.AddOrSetStoryItem(new StoryConfigItem { _id = "lamp", _maxProgress = 1 }, 1);

        Assert.Equal(isMet, ANTLRUtility.HasMetCondition(condition));
    }
}
