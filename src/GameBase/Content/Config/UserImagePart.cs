/// <summary>What the player's avatar is made of. Saves and tables use the names.</summary>
public enum UserImagePart
{
    AppearanceFace,
    AppearanceHair,
    AppearanceBody,
    Outfit,
    Background,
    AccessoryHead,
    AccessoryFace,
    AccessoryNeck,
    AccessoryHand,
}
