using Fablet.Engine;
using Quorvel;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>What a reader gathers in a story, and where it lies.</summary>
public sealed class ThingsTests : IDisposable
{
    private const string Story = "S006";
    private readonly ReadingScreen screen = new(story: Story);

    public void Dispose() => screen.Dispose();

    [Fact]
    public void TheStoryWaitsUntilTheInventoryIsClosed()
    {
        screen.Read("*AddInventoryItem red_glove 1 #glove", "*AddInventoryItem pocket_watch 2 #watch", "*OpenInventory pocket_watch", "Narrator: Done.");
        var view = Wait<UIInventoryViewModern>();
        screen.Run(0.4f);
        Assert.Equal(["A watch", "As good as new. Nobody has ever wound it. On the back there is nothing."], Told());
        Assert.Equal("2/11", view.Object.FindDeep("Progress")!.Get<Label>()!.Text);
        Assert.Equal((0, 1), (Item("pocket_watch").ItemNew, Item("red_glove").ItemNew));
        Save("inventory");

        var cells = view.Object.GetAllInChildren<UIInventoryItem>();
        screen.Tap(cells.First(cell => cell.ItemId == "red_glove").Object);
        screen.Run(0.1f);
        Assert.Equal(("A red glove", 0), (Told()[0], Item("red_glove").ItemNew));
        screen.Tap(cells.First(cell => cell.ItemId == "blank_ticket").Object);
        screen.Run(0.1f);
        Assert.Equal("Your ticket", Told()[0]);

        var close = view.Object.FindDeep("Close")!;
        screen.Tap(close);
        screen.Tap(close);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), screen.Text);
        Assert.Null(screen.Shown<UIInventoryViewModern>());

        string[] Told() => [.. new[] { "Name", "Description" }.Select(name => view.Object.FindDeep("Detail")!.FindDeep(name)!.Get<Label>()!.Text)];
    }

    private static StoryItem Item(string id) => PlayerDataManager.Instance.GetStoryItem(Story, id)!;

    private T Wait<T>() where T : Component
    {
        Assert.True(screen.World.Host.RunUntil(() => screen.Shown<T>() is { Object.ActiveInHierarchy: true }), $"{typeof(T).Name} doesn't come. {string.Join('\n', screen.World.Faults)}");
        return screen.Shown<T>()!;
    }

    private void Save(string name) => screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "things", $"{name}.png"));
}
