using Fablet.Engine;
using Quorvel;
using Quorvel.Login;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>Accounts besides the device's own.</summary>
public sealed class LoginTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly List<string> events = [];

    public LoginTests()
    {
        Preferences.DeleteAll();
        TamberEventManager.AddListener<BindSocialAccountSuccessEvent>(end => events.Add($"{end.LoginType} bound"));
        TamberEventManager.AddListener<BindSocialAccountCanceledEvent>(end => events.Add($"{end.LoginType} canceled"));
        TamberEventManager.AddListener<BindSocialAccountFailedEvent>(end => events.Add($"{end.LoginType} {end.ResultCode} {end.NeedReload}"));
    }

    public void Dispose() => world.Dispose();

    /// <param name="name">Under which the player signs in. Null: he turns back. Empty: the provider can't be reached.</param>
    [Theory]
    [InlineData(ELoginType.Google, "Ada", "Google bound")]
    [InlineData(ELoginType.Facebook, "Ada", "Facebook bound")]
    [InlineData(ELoginType.Facebook, null, "Facebook canceled")]
    [InlineData(ELoginType.Google, "", "Google OK False")]
    [InlineData(ELoginType.Apple, "Ada", "Apple OK False")]
    public void EveryBindingEndsOnceAndIsTheWayBack(ELoginType type, string? name, string end)
    {
        GameWorld.LogIn();
        SignInProvider.Ask = (_, answer) => answer(name);
        if (name == "")
            SignInProvider.Vouch = static (_, _) => throw new IOException("No answer.");
        SocialLoginHelper.TryBindSocialAccount(type);
        world.WaitUntil(() => events.Count > 0);
        world.Host.Run(0.2f);
        Assert.Equal([end], events);

        // What was bound is what the next start logs in with, without a question; anything else is the device.
        SignInProvider.Ask = static (_, _) => Assert.Fail("Nobody is to be asked.");
        var isBound = end.EndsWith("bound");
        Assert.Equal(isBound ? type : ELoginType.None, LoginManager.RecordedLoginType);
        RpLoginModel? reply = null;
        LoginManager.CheckLoginState((known, id, account) =>
        {
            Assert.Equal(isBound ? type : ELoginType.Device, known);
            RequestManager.Instance.Login(id!, known, account, answer => reply = answer, null);
        });
        world.WaitUntil(() => reply is not null);
        Assert.Equal(isBound, reply!.UserId == 7);
    }

    [Fact]
    public void AnothersAccountOffersToGoOnAsThem()
    {
        GameWorld.LogIn();
        SignInProvider.Ask = static (_, answer) => answer("Ada");
        SocialLoginHelper.TryBindSocialAccount(ELoginType.Facebook);
        world.WaitUntil(() => events.Count > 0);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 8 });
        GameServerAddress.Current = null; // the server gets to know this one, too
        SocialLoginHelper.TryBindSocialAccount(ELoginType.Facebook);
        world.WaitUntil(() => events.Count > 1);
        Assert.Equal($"Facebook {ECode.BoundToAnotherAccount} True", events[1]);
    }

    [Fact]
    public void TheTokenIsNeverStoredInClear()
    {
        LoginManager.IDToken = "open sesame";
        Assert.Equal("open sesame", LoginManager.IDToken);
        Assert.DoesNotContain("sesame", File.ReadAllText(Path.Combine(Storage.PersistentFolder, "preferences.json")));
        Preferences.SetText("IDTokenKey", "damaged");
        Assert.Equal("", LoginManager.IDToken);
    }
}
