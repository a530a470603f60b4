/// <summary>Groups of players by the campaign that brought them. Placements of adverts name those whom they are for.</summary>
[Flags]
public enum EAdsLevels
{
    None = 0,
    Lv0 = 1,
    Lv1 = 2,
    Lv2 = 4,
    Lv3 = 8,
    Lv4 = 16,
    All = Lv0 | Lv1 | Lv2 | Lv3 | Lv4,
}
