/// <summary>Stands at the background of a place: the time that telephones show there.</summary>
public sealed class PlaceHour : Component
{
    /// <summary>As it is read: "5:12".</summary>
    [Field] public string Hour = "";
}
