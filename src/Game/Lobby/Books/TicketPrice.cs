namespace Quorvel.UI;

/// <summary>On a button that leads on in a story: says that this takes a ticket. It stays true when a day pass comes or runs out meanwhile.</summary>
public sealed class TicketPrice : Component
{
    private const float SecondsBetweenLooks = 0.5f;

    [Field] private SceneObject price = null!;

    /// <summary>Copies of the button are about the same story.</summary>
    [Field] private string storyCode = "";

    private Action<bool>? onLook;

    /// <param name="onLook">Told at each look whether the way on takes a ticket.</param>
    public void Show(string code, Action<bool>? onLook = null)
    {
        (storyCode, this.onLook) = (code, onLook);
        Refresh();
    }

    protected override void OnEnable() => CallLater(SecondsBetweenLooks, Refresh, SecondsBetweenLooks);

    private void Refresh()
    {
        var isDue = storyCode.Length > 0 && LobbyStories.CostsTicket(storyCode);
        price.SetActive(isDue);
        onLook?.Invoke(isDue);
    }
}
