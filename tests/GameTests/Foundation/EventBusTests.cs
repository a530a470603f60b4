using Fablet.Engine;
using Quorvel;

namespace Fablet.GameTests;

public sealed class EventBusTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly List<string> heard = [];

    public void Dispose() => world.Dispose();

    [Fact]
    public void ADispatchGoesOnAsItBegan()
    {
        TamberEventManager.AddListener<Rang>(First);
        TamberEventManager.AddListener<Rang>(First);
        TamberEventManager.AddListener<Rang>(Second);

        TamberEventManager.Raise(new Rang());
        TamberEventManager.Raise(new Rang());

        Assert.Equal(["first", "second", "first"], heard);

        void First(Rang _)
        {
            heard.Add("first");
            TamberEventManager.RemoveListener<Rang>(Second);
        }

        void Second(Rang _) => heard.Add("second");
    }

    [Fact]
    public void OnlyTheClassNamedAtTheCallHears()
    {
        TamberEventManager.AddListener<Rang>(_ => heard.Add("base"));
        TamberEventManager.AddListener<RangTwice>(_ => heard.Add("derived"));

        TamberEventManager.Raise(new RangTwice());
        TamberEventManager.Raise<Rang>(new RangTwice());
        TamberEventManager.Raise((TamberGameEvent)new RangTwice());

        Assert.Equal(["derived", "base", "derived"], heard);
    }

    [Fact]
    public void AComponentHearsWhileItIsEnabled()
    {
        var door = new SceneObject("door").Add<Door>();
        foreach (var isActive in (bool[])[true, false, true])
        {
            door.Object.SetActive(isActive);
            TamberEventManager.Raise(new Rang());
        }
        door.Object.Destroy();
        TamberEventManager.Raise(new Rang());
        Assert.Equal(2, door.Knocks);
    }

    /// <summary>The lobby may begin anew in the frame in which the one before goes.</summary>
    [Fact]
    public void TheNextComponentHearsAlsoWithAHandlerThatBelongsToTheClass()
    {
        new SceneObject("before").Add<Bell>().Object.Destroy();
        new SceneObject("after").Add<Bell>();
        world.Host.Step();
        Bell.Rings = 0;
        TamberEventManager.Raise(new Rang());
        Assert.Equal(1, Bell.Rings);
    }

    private sealed class Bell : Component
    {
        public static int Rings { get; set; }

        protected override void OnEnable() => this.Listen<Rang>(OnRang);

        private static void OnRang(Rang _) => Rings++;
    }

    private sealed class Door : Component
    {
        public int Knocks { get; private set; }

        protected override void OnEnable() => this.Listen<Rang>(_ => Knocks++);
    }

    private class Rang : TamberGameEvent;

    private sealed class RangTwice : Rang;
}
