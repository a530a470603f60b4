using Fablet.Engine;
using Quorvel;
using Quorvel.Login;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>Accounts besides the device's own, with a provider that ends as the test wants.</summary>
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

    public void Dispose()
    {
        SignInProvider.Outcome = SignInOutcome.Canceled;
        world.Dispose();
    }

    [Theory]
    [InlineData(ELoginType.Google, SignInOutcome.Success, "Google bound")]
    [InlineData(ELoginType.Facebook, SignInOutcome.Canceled, "Facebook canceled")]
    [InlineData(ELoginType.Facebook, SignInOutcome.Failed, "Facebook OK False")]
    [InlineData(ELoginType.Apple, SignInOutcome.Success, "Apple OK False")]
    public void EveryBindingEndsOnce(ELoginType type, SignInOutcome outcome, string end)
    {
        GameWorld.LogIn();
        SignInProvider.Outcome = outcome;
        SocialLoginHelper.TryBindSocialAccount(type);
        world.WaitUntil(() => events.Count > 0);
        world.Host.Run(0.2f);
        Assert.Equal([end], events);
        Assert.Equal(outcome == SignInOutcome.Success && type == ELoginType.Google ? type : ELoginType.None, LoginManager.RecordedLoginType);

        // What was bound is what the next start logs in with; anything else is the device.
        SignInProvider.Outcome = SignInOutcome.Canceled;
        var next = ELoginType.None;
        LoginManager.CheckLoginState((known, id, _) => next = id is null ? ELoginType.None : known);
        Assert.Equal(end.EndsWith("bound") ? type : ELoginType.Device, next);
    }

    [Fact]
    public void AnothersAccountOffersToGoOnAsThem()
    {
        GameWorld.LogIn();
        SignInProvider.Outcome = SignInOutcome.Success;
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
