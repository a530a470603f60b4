using Quorvel.UI;

/// <summary>Somebody on a telephone: picture and name. A picture that is missing leaves the template's own.</summary>
public abstract class UIPhoneUserArea : Component
{
    [Field] private Image avatar = null!;
    [Field] private UITextLocalization displayName = null!;

    private static StoryDirector Director => StoryDirector.Instance;

    /// <summary>As the reader knows the character.</summary>
    public void Init(string otherName)
    {
        SetAvatarImage(otherName);
        SetCharacterName(otherName);
    }

    /// <param name="avatarName">Empty: only the name is another one.</param>
    public void InitCustom(string avatarName, string otherName)
    {
        if (avatarName == "")
            SetAvatarImage(otherName);
        else
            SetCustomAvatarImage(avatarName);
        SetCharacterName(otherName);
    }

    public void SetCharacterName(string otherName) => displayName.ShowWords(SpeakerName.Of(otherName));

    public void SetAvatarImage(string otherName) => SetAvatar(avatar, CharacterTools.GetAvatarImage(otherName));

    public void SetCustomAvatarImage(string avatarName) =>
        SetAvatar(avatar, ResourcesAsset.Load<Sprite>(ResourcesRoute.ChatAvatarSprite(Director.StoryCode, avatarName)));

    /// <summary>Words or a text of the story.</summary>
    public void SetDisplayName(string name) => displayName.ShowWords(StoryUtility.TextOf(name));

    public void SetDisplayNameId(string nameId) => SetDisplayName(nameId);

    internal static void SetAvatar(Image image, Sprite? picture)
    {
        if (picture is not null)
            image.Sprite = picture;
    }
}

public sealed class UIPhoneChatTopArea : UIPhoneUserArea;

public sealed class UIPhoneCallUserArea : UIPhoneUserArea;
