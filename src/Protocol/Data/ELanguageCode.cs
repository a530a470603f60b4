namespace Server.Models.Data;

/// <summary>The languages that the game speaks.</summary>
public enum ELanguageCode
{
    Unknown = -1,
    En,
    Hans,
    Hant,
    Fr,
    De,
    Ru,
    Es,
    Pt,
    It,
    Nl,
    Sv,
    Nb,
    Da,
}
