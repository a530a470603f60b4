using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.UI;

namespace Quorvel.UserData;

/// <summary>Tells the reader what became of the saves, as soon as there is a page to tell it on. Main thread only.</summary>
public static class SaveTrouble
{
    private static readonly HashSet<string> untold = [];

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

    public static void TellLost() => TellLater("SAVE_LOST");

    /// <summary>Saves are opened while the game starts, when nobody could read a message.</summary>
    private static void TellLater(string text)
    {
        if (untold.Count == 0)
        {
            TamberEventManager.AddListener<ReturnMainViewEvent>(Tell);
            TamberEventManager.AddListener<InStoryEvent>(Tell);
        }
        untold.Add(text);
    }

    private static void Tell(TamberGameEvent _)
    {
        var texts = untold.ToList();
        Forget();
        foreach (var text in texts)
            Show(text, "BTN_CONFIRM", null);
    }

    private static void Forget()
    {
        untold.Clear();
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
