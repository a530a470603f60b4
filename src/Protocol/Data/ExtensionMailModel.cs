namespace Server.Models.Data;

public static class ExtensionMailModel
{
    public static bool HasReward(this MailModel mail) => mail.Coin != 0 || mail.Ticket != 0 || mail.Diamond != 0;
}
