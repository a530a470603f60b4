/// <summary>One look of the player's figure. Empty where nothing is chosen.</summary>
public sealed class UserImageData
{
    public string SelectedBackground = "", SelectedFace = "", SelectedHair = "", SelectedOutfit = "";

    /// <summary>By the name of the part.</summary>
    public Dictionary<string, string> SelectedAccessories = [];

    /// <summary>The body has no choice of its own.</summary>
    public string GetImageName(UserImagePart part) => part switch
    {
        UserImagePart.AppearanceFace => SelectedFace,
        UserImagePart.AppearanceHair => SelectedHair,
        UserImagePart.Outfit => SelectedOutfit,
        UserImagePart.Background => SelectedBackground,
        _ => SelectedAccessories.GetValueOrDefault(part.ToString(), ""),
    };

    public void SetImageName(UserImagePart part, string name)
    {
        switch (part)
        {
            case UserImagePart.AppearanceBody:
                break;
            case UserImagePart.AppearanceFace:
                SelectedFace = name;
                break;
            case UserImagePart.AppearanceHair:
                SelectedHair = name;
                break;
            case UserImagePart.Outfit:
                SelectedOutfit = name;
                break;
            case UserImagePart.Background:
                SelectedBackground = name;
                break;
            default:
                SelectedAccessories[part.ToString()] = name;
                break;
        }
    }
}
