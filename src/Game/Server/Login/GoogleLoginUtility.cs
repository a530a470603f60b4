namespace Quorvel.Login;

public static class GoogleLoginUtility
{
    private const string Tag = $"[{nameof(GoogleLoginUtility)}]";

    private static readonly SignInProvider provider = new(ELoginType.Google);

    public static void Login(Action<GoogleData> onSuccess, Action onCanceled, Action<string> onError) => provider.SignIn(
        account =>
        {
            LogUtil.Information(Tag + " Login Success!");
            onSuccess(DataOf(account));
        },
        () =>
        {
            LogUtil.Warning(Tag + " Login Canceled!");
            onCanceled();
        },
        error =>
        {
            LogUtil.Error($"{Tag} Login {error}");
            onError(error);
        });

    /// <summary>Without asking the player.</summary>
    public static void LoginSilently(Action<GoogleData> onSuccess, Action onCanceled, Action<string> onError) => provider.Resume(
        account =>
        {
            if (account is null)
            {
                onError("(LoginSilently)Unknown Error/SignIn Task Result is NULL");
                return;
            }
            LogUtil.Information(Tag + " LoginSilently Success!");
            onSuccess(DataOf(account));
        });

    public static void CheckLoginStatusOrLogin(Action<string, ISocialData> onSuccess, Action onCanceled, Action<string> onError)
    {
        LoginSilently(Succeed, AskPlayer, _ => AskPlayer());

        void AskPlayer() => Login(Succeed, onCanceled, onError);

        void Succeed(GoogleData account) => onSuccess(account.GoogleId!, account);
    }

    public static void Logout() => provider.SignOut();

    private static GoogleData DataOf(SignedInAccount account) => new() { GoogleId = account.Id, DisplayName = account.Name, IdToken = account.Token };
}
