using Quorvel.MailSystem;
using Quorvel.Purchasing;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class DiamondCardTests : IDisposable
{
    private readonly LobbyRun lobby = new(prepare: static game => DeviceStore.Sign = game.Server.SignPurchase);

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose()
    {
        DeviceStore.Sign = null;
        lobby.Dispose();
    }

    /// <summary>"300 today, 30 each day": bought in its popup, and the rest found in the mailbox after three days away.</summary>
    [Fact]
    public void ItPaysWhileTheGameIsClosed()
    {
        var before = Player.Diamond;
        OrvaneIAPUtility.Instance.Touch();
        lobby.Game.ReadUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
        WindowManager.Instance!.LoadPanel<UIPopDiamondCard>(nameof(UIPopDiamondCard))!.Open();
        lobby.Run(1);
        lobby.Save("diamond_card");
        lobby.Tap<UIPopDiamondCard>("Get");
        lobby.Tap<UIPopDeviceStore>("Pay");
        lobby.Game.ReadUntil(() => Player.Diamond == before + 300);

        lobby.Game.World.Device.Elapsed += 3 * 86_400_000L;
        lobby.Game.Restart();
        lobby.Game.Reader.Enabled = false;
        lobby.Enter();
        lobby.Game.ReadUntil(static () => MailManager.Instance.Mails.Exists(static mail => mail.Source == EMailSource.DiamondCard));
        var balance = Player.Diamond;
        WindowManager.Instance!.LoadPage<UISubviewMailBoxView>()!.Open();
        lobby.Run(2);
        lobby.Save("diamond_card_mailbox");
        lobby.Tap<UISubviewMailBoxView>("Mail");
        lobby.Save("diamond_card_mail");
        lobby.Tap<UIPopMail>("Collect");
        Assert.Equal(balance + 3 * 30, Player.Diamond);
    }
}
