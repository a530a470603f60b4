using Quorvel.UserData;

namespace Quorvel.UI;

public enum LoginLogoType
{
    None,
    Apple,
    Facebook,
    Google,
}

/// <summary>A provider's mark.</summary>
public sealed class LoginLogo
{
    [Field] public LoginLogoType Type;
    [Field] public SceneObject Logo = null!;
}

/// <summary>Shows with which provider's account the player has logged in.</summary>
public sealed class UILoginType : Component
{
    [Field] private List<LoginLogo> LoginLogoList = [];

    public void RefreshLoginLogo() => SetLoginLogo(!PlayerDataManager.Instance.IsValid() ? LoginLogoType.None : PlayerDataManager.Instance.LoginType switch
    {
        ELoginType.Facebook => LoginLogoType.Facebook,
        ELoginType.Google => LoginLogoType.Google,
        ELoginType.Apple => LoginLogoType.Apple,
        _ => LoginLogoType.None,
    });

    public void SetLoginLogo(LoginLogoType type)
    {
        foreach (var logo in LoginLogoList)
            logo.Logo.SetActive(logo.Type == type);
    }
}
