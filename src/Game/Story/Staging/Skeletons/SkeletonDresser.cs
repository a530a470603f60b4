namespace Quorvel.Spine;

/// <summary>Gives the figures of clips and moving backgrounds the looks that the reader's characters have just now.</summary>
internal static class SkeletonDresser
{
    /// <param name="param">Which of a figure's groups are this character's: <see cref="CharacterSlots.DefaultParam"/> or the other.</param>
    public static void AdjustSkin(SceneObject root, string? charName, string param, CrossType type)
    {
        if (string.IsNullOrEmpty(charName) || StoryDisplayManager.Instance.CharManager.GetAppearanceData(charName) is not { } look)
            return;
        var (face, hair, outfit) = (look.CurFace ?? "", look.CurHair ?? "", look.CurOutfit ?? "");
        foreach (var skeleton in root.GetAllInChildren<SpineSkeleton>())
        {
            if (type is CrossType.CrossDress or CrossType.CrossAll)
                Change(CharacterSlots.Hair, hair);
            if (type is CrossType.CrossRace or CrossType.CrossDress)
                Change(CharacterSlots.Race, face);
            if (type is CrossType.CrossGender or CrossType.CrossAll)
                ChangeGender(skeleton, charName, param, face);
            if (type is CrossType.CrossDress or CrossType.CrossAll)
                Change(CharacterSlots.Outfit, outfit);

            void Change(string group, string value) => SpineUtility.MultiFindSlotsAndReplace(skeleton, group + param, value);
        }
    }

    /// <summary>Only the face, as still pictures have it: what the figure wears belongs to the picture.</summary>
    public static void AdjustFace(SceneObject root, string charName, string param, string face, CrossType type)
    {
        var skeleton = root.GetInChildren<SpineSkeleton>();
        if (type is CrossType.CrossRace or CrossType.CrossDress)
            SpineUtility.MultiFindSlotsAndReplace(skeleton, CharacterSlots.Race + param, face);
        else if (type is CrossType.CrossGender or CrossType.CrossAll)
            ChangeGender(skeleton, charName, param, face);
    }

    /// <summary>Such figures have the slots of both genders. Nothing changes before the reader has chosen one.</summary>
    public static void ChangeGender(SpineSkeleton? skeleton, string charName, string param, string face)
    {
        var gender = StoryDirector.Instance.SDM.GetGenderChoice(charName);
        if (gender == CommandConstants.MALE)
            SpineUtility.MultiFindSlotsAndReplace(skeleton, CharacterSlots.MaleRace + param, face, CharacterSlots.FemaleRace + param);
        else if (gender == CommandConstants.FEMALE)
            SpineUtility.MultiFindSlotsAndReplace(skeleton, CharacterSlots.FemaleRace + param, face, CharacterSlots.MaleRace + param);
    }
}
