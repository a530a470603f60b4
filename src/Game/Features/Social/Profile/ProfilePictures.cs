using System.Globalization;

namespace Quorvel.UI;

/// <summary>The pictures and frames that players choose from, by their numbers. Profiles and comments keep these as text.</summary>
internal static class ProfilePictures
{
    private const string Pictures = "UserAvatar/", Frames = "UserAvatarFrame/";

    /// <summary>Null for what is no number.</summary>
    public static int? Parse(string? id) => int.TryParse(id, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : null;

    public static string ToId(int number) => number.ToString(CultureInfo.InvariantCulture);

    public static void Show(Image image, int number)
    {
        if (ResourcesAsset.Load<Sprite>(Pictures + number) is { } picture)
            image.Sprite = picture;
    }

    /// <summary>Takes the place of the frame that is there. One that doesn't exist is the plain one.</summary>
    public static UIChangeAvatarFrameCell? PutFrame(SceneObject place, int number)
    {
        foreach (var old in place.Children.ToArray())
            old.Destroy();
        return MakeFrame(place, number);
    }

    /// <summary>Locked, beside those that are there. It takes no taps until it is told what they do.</summary>
    public static UIChangeAvatarFrameCell? MakeFrame(SceneObject place, int number)
    {
        if (!ResourcesAsset.TryLoad<SceneObject>(Frames + number, out var template) && !ResourcesAsset.TryLoad(Frames + 0, out template))
            return null;
        var frame = template.Instantiate(place).Get<UIChangeAvatarFrameCell>();
        frame?.Btn.Enabled = false;
        return frame;
    }
}
