namespace Quorvel.UI;

/// <summary>Offers tickets to a reader who has none for the next chapter.</summary>
public abstract class UIPopNotEnoughTicket : UIOrvaneAnimView
{
    public string StoryCode { get; set; } = "";
}
