using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.UI;

namespace Quorvel.UserData;

/// <summary>Tells the reader what became of the saves, as soon as there is a page to tell it on. Main thread only.</summary>
public static class SaveTrouble
{
    private const string Lost = "SAVE_LOST";

    private static string untold = "";

    static SaveTrouble() => SimpleSingletons.Add(Forget);

    /// <summary>Reading goes on, and the next save tries again.</summary>
    public static void TellFailed(Exception exception)
    {
        if (DiskUtil.IsDiskFull(exception))
            PersistentFileUtil.OnDiskFull();
        else if (UIChiefDirector.Instance.Alive())
            Show("SAVE_FAILED", "BTN_RETRY", LocalStorage.TryAgain);
    }

    public static void TellRepaired() => TellLater("SAVE_REPAIRED");

    public static void TellLost() => TellLater(Lost);

    /// <summary>Saves are opened while the game starts, when nobody could read a message. Of several the worst is told.</summary>
    private static void TellLater(string text)
    {
        if (untold.Length == 0)
        {
            TamberEventManager.AddListener<ReturnMainViewEvent>(Tell);
            TamberEventManager.AddListener<InStoryEvent>(Tell);
        }
        if (untold != Lost)
            untold = text;
    }

    private static void Tell(TamberGameEvent _)
    {
        var text = untold;
        Forget();
        Show(text, "BTN_CONFIRM", null);
    }

    private static void Forget()
    {
        untold = "";
        TamberEventManager.RemoveListener<ReturnMainViewEvent>(Tell);
        TamberEventManager.RemoveListener<InStoryEvent>(Tell);
    }

    private static void Show(string text, string answer, Action? onAnswer)
    {
        if (UIPopCommonWarningMin.CreateView(text + "_DESC", text + "_TITLE", answer, "", bSingleButton: true) is not { } view)
            return;
        view.RegisterButton(onAnswer, null);
        view.Open();
    }
}
