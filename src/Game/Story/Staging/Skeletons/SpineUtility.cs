namespace Quorvel.Spine;

/// <summary>
/// Dresses figures: a group of slots "hair_1" has the slots "hair_1_1", "hair_1_2" and so on, and "hair_long_1" is what the first of these slots
/// shows with long hair.
/// </summary>
public static class SpineUtility
{
    private const string DefaultSkin = "default";

    /// <summary>The groups that change, with how their new pictures begin.</summary>
    public static Dictionary<string, string> GetSlotsChangeDic(string slotNamePre, string param)
    {
        if (string.IsNullOrEmpty(slotNamePre) || string.IsNullOrEmpty(param) || slotNamePre.Split('_') is not [var head, var suffix, ..])
            return [];
        var slots = slotNamePre.StartsWith(CharacterSlots.Race, StringComparison.Ordinal) ? CharacterSlots.RaceList
            : slotNamePre.StartsWith(CharacterSlots.FemaleRace, StringComparison.Ordinal) ? CharacterSlots.FemaleRaceList
            : slotNamePre.StartsWith(CharacterSlots.MaleRace, StringComparison.Ordinal) ? CharacterSlots.MaleRaceList
            : null;
        return slots?.ToDictionary(slot => $"{slot}_{suffix}", slot => $"{param}_{slot}") ?? new() { [slotNamePre] = $"{head}_{param}" };
    }

    /// <param name="hideSlotNamePre">A group that shows nothing from now on; empty: none.</param>
    public static void MultiFindSlotsAndReplace(SpineSkeleton? skeleton, string slotNamePre, string param, string hideSlotNamePre = "")
    {
        if (!skeleton.Alive() || string.IsNullOrEmpty(slotNamePre) || string.IsNullOrEmpty(param))
            return;
        if (skeleton.Skin.Length == 0)
            skeleton.Skin = DefaultSkin;
        foreach (var (group, prefix) in GetSlotsChangeDic(slotNamePre, param))
            for (var n = 1; skeleton.HasSlot($"{group}_{n}"); n++)
                if (skeleton.GetAttachment($"{prefix}_{n}") is { } attachment)
                    skeleton.SetAttachment($"{group}_{n}", attachment);
        foreach (var (group, prefix) in GetSlotsChangeDic(hideSlotNamePre, param))
        {
            LogUtil.Error($"{group} : {prefix}");
            for (var n = 1; skeleton.HasSlot($"{group}_{n}"); n++)
                skeleton.SetAttachment($"{group}_{n}", null);
        }
    }

    /// <returns>False: there is no such slot, or no such picture for it.</returns>
    public static bool FindSlotAndReplace(SpineSkeleton? skeleton, string slotName, string attachmentName)
    {
        if (!skeleton.Alive() || string.IsNullOrEmpty(slotName) || string.IsNullOrEmpty(attachmentName)
            || !skeleton.HasSlot(slotName) || skeleton.GetAttachment(attachmentName) is not { } attachment)
            return false;
        skeleton.SetAttachment(slotName, attachment);
        return true;
    }
}
