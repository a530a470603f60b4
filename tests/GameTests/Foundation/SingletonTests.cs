using Fablet.Engine;
using Quorvel;

namespace Fablet.GameTests;

public sealed class SingletonTests : IDisposable
{
    private readonly GameWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AManagerIsMadeOnceSurvivesScenesAndRemovesItsDouble()
    {
        Scenes.Register("next", () => { });
        Assert.False(Manager.IsInstanceExist);
        var manager = Manager.Instance;
        manager.Object.Add<Manager>();
        var second = new SceneObject("second").Add<Manager>();
        Scenes.Load("next");
        world.Host.Step();

        Assert.Same(manager, Manager.Instance);
        Assert.True(second.IsDuplicate);
        Assert.Equal(["(singleton) Fablet.GameTests.SingletonTests+Manager"], Scenes.AllRoots().Select(root => root.Name).Where(static name => name != nameof(TestServer)));

        manager.Object.Destroy();
        Assert.NotSame(manager, Manager.Instance);

        world.Host.Close();
        Manager.Instance.Object.Destroy();
        Assert.True(Manager.Instance.Alive());
        Assert.False(Manager.IsInstanceExist);
    }

    [Fact]
    public void AFailedSetUpIsTriedAgain()
    {
        Fragile.Fails = true;
        Assert.Throws<InvalidOperationException>(() => Fragile.Instance);
        Fragile.Fails = false;
        Assert.True(Fragile.Instance.IsReady);
    }

    private sealed class Manager : Singleton<Manager>;

    private sealed class Fragile : SimpleSingleton<Fragile>
    {
        public static bool Fails;
        public bool IsReady;

        protected override void Init() => IsReady = !Fails ? true : throw new InvalidOperationException("not yet");
    }
}
