/*
 * Changes what the player owns: coins, tickets, diamonds, puzzle coins, avatars and frames. The
 * add buttons call the player's Add methods directly, while the clear buttons and the preparation
 * of an automatic test send a difference as a request and store the balance that comes back.
 * TryRead is the shared way to read a number from a field, used by the reward and friend panels
 * too.
 */
using System.Globalization;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>Gives testers money, frames and pictures.</summary>
public sealed class ItemCheat : Component
{
    [Field] private Button cancelBtn = null!;
    [Field] private Button AddCoinButton = null!;
    [Field] private Button AddTicketButton = null!;
    [Field] private Button AddDiamondButton = null!;

    /// <summary>The kind of goods, in the order of their numbers.</summary>
    [Field] private Dropdown Dropdown = null!;

    [Field] private TextInput InputField = null!;
    [Field] private Button SureButton = null!;
    [Field] private Button ClearCoinButton = null!;
    [Field] private Button ClearTicketButton = null!;
    [Field] private Button ClearDiamondButton = null!;
    [Field] private Button AutoTestPrepare = null!;
    [Field] private Canvas? Template;

    /// <summary>The number of a picture or a frame.</summary>
    [Field] private TextInput InputField2 = null!;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void OnAdd100JigsawCoinBtnClick()
    {
        Player.SetPuzzleCoinData(100, true, nameof(ItemSource.res_cheat), isShopBuy: false);
        TamberEventManager.Raise(new UpdateStatusCount(Item.JigsawCoin));
    }

    public void UnlockFrame()
    {
        // A frame that is owned already, or a field without a number, leaves the player unchanged.
        if (TryRead(InputField2, out var id) && !Player.OwnedAvatarFrameList.Contains(id))
            Player.ObtainAvatarFrame(id);
    }

    public void UnlockAvatar()
    {
        if (TryRead(InputField2, out var id) && !Player.OwnedAvatarList.Contains(id))
            Player.ObtainAvatar(id);
    }

    /// <summary>
    /// Takes a sign and spaces around the number, whatever the device's language. "1.5", "1,000",
    /// empty text and numbers beyond the int range return false with number set to 0, so callers
    /// must look at the result first.
    /// </summary>
    internal static bool TryRead(TextInput input, out int number) => int.TryParse(input.Text, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);

    protected override void OnCreate()
    {
        cancelBtn.Clicked.AddListener(() => Object.SetActive(false));
        AddCoinButton.Clicked.AddListener(static () => Player.AddCoin(1000, true, null, null));
        AddTicketButton.Clicked.AddListener(static () => Player.AddTicket(1, 0, true, null, null));
        AddDiamondButton.Clicked.AddListener(static () => Player.AddDiamond(100, true, null, null, ItemSource.res_cheat));
        SureButton.Clicked.AddListener(AddChosen);
        // The balance is read at the click, not here: with 250 coins the request is for -250.
        ClearCoinButton.Clicked.AddListener(static () => ChangeCoins(-Player.Coin));
        ClearTicketButton.Clicked.AddListener(static () => ChangeTickets(-Player.Ticket));
        ClearDiamondButton.Clicked.AddListener(static () => ChangeDiamonds(-Player.Diamond));
        AutoTestPrepare.Clicked.AddListener(PrepareAutoTest);
        if (Template.Alive())
            Template.SortingLayer = "Pop Layer";
    }

    /// <summary>
    /// The count shown comes from the balance in the callback, not from adding delta locally, so it
    /// doesn't change before the answer arrives.
    /// </summary>
    private static void ChangeCoins(int delta) => Player.RequestUpdateCoin(delta, static balance => Player.SetItemCount(Item.Coin, balance, true), null);

    private static void ChangeDiamonds(int delta) => Player.RequestUpdateDiamond(delta, static balance => Player.SetItemCount(Item.Diamond, balance, true), null);

    private static void ChangeTickets(int delta) => Player.RequestUpdateTicket(delta, 0, static balance =>
    {
        Player.SetItemCount(Item.Ticket, balance, true);
        // Must follow SetItemCount, so that the check sees the new balance.
        Player.CheckTicket();
    }, null);

    private static void PrepareAutoTest()
    {
        ChangeTickets(50);
        ChangeDiamonds(800);
        // The results file is made before the flag tells the recorder that a test is running.
        StoryScriptRecorder.Instance.CreatAutoTestAnalysisResultsFile();
        StoryScriptRecorder.Instance.IsInAutoTest = true;
    }

    private void AddChosen()
    {
        // The first option is position 0 but item 1, hence the + 1. The options must follow the
        // numbers of Item without a gap. A negative count is passed on too.
        if (TryRead(InputField, out var count))
            Player.AddItemCount((Item)(Dropdown.Selected + 1), count, true, null, null, ItemSource.res_cheat);
        else
            LogUtil.Error("Invalid input number.");
    }
}
