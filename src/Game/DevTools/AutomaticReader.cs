using System.Numerics;
using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.MiniGame;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>
/// Reads a chapter by itself, with taps like a reader's, for tests and measurements. It taps what stands on the screen, a moment after it
/// has come to rest.
/// </summary>
public sealed class AutomaticReader : Component
{
    /// <summary>Who sees nothing to do for so long taps all the same.</summary>
    private const float PatienceWithNothing = 4;

    /// <summary>In pixels of the interface. Whatever is higher only catches taps.</summary>
    private const float HalfOfScreen = 960;

    private float rested, waited;
    private bool isTapping;

    /// <summary>The option to pick at each choice: "CAB" takes the third, the first, the second. Where there is no such option, and after the last letter, it takes the first.</summary>
    public string Letters { get; set; } = "";

    /// <summary>Seconds that a page rests before the tap.</summary>
    public float Patience { get; set; } = 0.3f;

    /// <summary>What it opens from the lobby: from the first chapter on when all has been read.</summary>
    public string Story { get; set; } = "S001";

    /// <summary>It stays in the lobby: the story isn't there.</summary>
    public bool HasNothingToRead { get; private set; }

    public int Choices { get; private set; }

    /// <summary>Called when a page rests, before the tap: what it is, and its text. Who switches the reader off here keeps it from tapping.</summary>
    public Action<ReaderPage, string>? Rested { get; set; }

    protected override void OnUpdate()
    {
        if (isTapping)
        {
            isTapping = false;
            Input.Add(new InputEvent(InputKind.PointerUp, Input.PointerPosition));
            return;
        }
        if (OrvaneSceneDirector.Instance.SceneIsLoading || BaseOrvaneScene.CurrentSceneType != ESceneType.Story)
        {
            rested = waited = 0;
            if (BaseOrvaneScene.CurrentScene is LobbyScene lobby && !OrvaneSceneDirector.Instance.SceneIsLoading && Scenes.FindFirst<UILobbyScene>() is not null)
                Open(lobby);
            return;
        }
        if (Find() is not { } target)
        {
            rested = 0;
            if ((waited += Time.Delta) > PatienceWithNothing)
                Tap(MiddleOfScreen);
            return;
        }
        rested += Time.Delta;
        if (rested < Patience)
            return;
        rested = 0;
        Rested?.Invoke(target.Page, target.Text);
        if (!Enabled)
            return;
        if (target.Page == ReaderPage.Choice)
            Choices++;
        Tap(target.Place);
    }

    private void Open(LobbyScene lobby)
    {
        var player = PlayerDataManager.Instance;
        var chapters = GameConfigManager.Instance.GetStoryAvailableChapterLength(Story);
        HasNothingToRead = chapters == 0;
        if (HasNothingToRead)
            return;
        if (player.GetStoryBrief(Story)?.CurChapterIndex > chapters)
        {
            if (!player.ContainsStoryDetail(Story))
                player.RecallStoryDetail(Story);
            player.RestartStory(Story);
        }
        lobby.DirectEnterStory(Story);
    }

    private static Vector2 MiddleOfScreen => new(Screen.Width / 2f, Screen.Height * 0.4f);

    private void Tap(Vector2 place)
    {
        (isTapping, waited) = (true, 0);
        Input.Add(new InputEvent(InputKind.PointerMove, place));
        Input.Add(new InputEvent(InputKind.PointerDown, place));
    }

    /// <summary>Null while things move.</summary>
    private (ReaderPage Page, string Text, Vector2 Place)? Find()
    {
        if (Scenes.FindAll<UnreadShield>().Exists(static shield => !shield.IsDown))
            return null;
        if (WindowManager.Instance is { OpeningWindow: not null } windows && windows.GetParent()?.GetAllInChildren<Button>().FindAll(CanTap) is { Count: > 0 } answers)
        {
            // The last one of an offer leads to further offers.
            var answer = answers.Find(static button => button.Name == "Close") ?? answers[^1];
            return (ReaderPage.Popup, answer.Name, Middle(answer));
        }
        if (Scenes.FindFirst<SearchGameTrigger>() is { } room)
            return FindIn(room);
        if (Scenes.FindFirst<UITutorialMask>() is { } tutorial)
            return tutorial.Next is { } next ? (ReaderPage.Popup, next.Name, next.Box.ToScreen(next.Box.Area.Center)) : null;
        if (UIStoryScene.UIInteractable?.GetInChildren<UICompleteViewModern>() is { } end)
            return end.LeadsOn && end.Object.GetAllInChildren<Button>().LastOrDefault(CanTap) is { } next ? (ReaderPage.End, end.Name, Middle(next)) : null;
        if (UIStoryScene.UIDialogue is not { } layer)
            return null;
        // Telephones lie on a layer of their own.
        var screen = UIChiefDirector.Instance!.Object;
        var options = screen.GetAllInChildren<UIChoiceBtnModern>();
        if (options.Count > 0)
        {
            var letter = Choices < Letters.Length ? Letters[Choices].ToString() : "";
            var option = options.Find(option => option.ChoiceLetter == letter) ?? options[0];
            return option.Button.Interactable ? (ReaderPage.Choice, option.ChoiceLetter, Middle(option)) : null;
        }
        if (screen.GetInChildren<UIItemChoiceView>() is { } items)
            return items.Object.GetInChildren<UIItemChoiceConfirmBtn>() is { } take
                ? take.Get<Button>()!.Interactable ? (ReaderPage.Choice, take.Name, Middle(take)) : null
                : items.Object.GetInChildren<UIItemChoiceImage>() is { } thing && thing.Get<Button>()!.Interactable ? (ReaderPage.Popup, thing.Name, Middle(thing)) : null;
        if (screen.GetInChildren<UINameField>() is { IsRead: false })
            return null;
        // Names are left as they are, looks as they come.
        if (((Component?)screen.GetInChildren<UINameField>() ?? (Component?)screen.GetInChildren<UIConfirmBtn>() ?? screen.GetInChildren<UIWholeBodyChoiceModern>()) is { } question)
            return question.Object.GetAllInChildren<Button>().LastOrDefault(CanTap) is { } confirm ? (ReaderPage.Choice, confirm.Name, Middle(confirm)) : null;
        if (StoryDisplayManager.Instance.IsInDialogTween)
            return null;
        // Clues are looked at before the board is left; found things are picked before they are looked at.
        if (screen.GetInChildren<UIIdeaBoardBase>() is { } board)
        {
            if (board.ItemList.Find(static cell => cell.IsWaiting) is { } clue)
                return (ReaderPage.Popup, clue.Id, Middle(clue));
            if (!CanTap(board.CloseBtn))
                return null;
        }
        if (screen.GetInChildren<UIItemDisplayExModern>()?.Object.GetAllInChildren<Button>().LastOrDefault(CanTap) is { } read)
            return (ReaderPage.Text, read.Name, Middle(read));
        if (((Component?)screen.GetInChildren<UISearchGameAnalytics>() ?? screen.GetInChildren<UIMiddleTap>()) is { } things)
            return things.Object.GetAllInChildren<Button>().LastOrDefault(CanTap) is { } next ? (ReaderPage.Popup, next.Name, Middle(next)) : null;
        if (screen.GetAllInChildren<Button>().Find(static button => button.Name is "Close" or "CloseLarge" && CanTap(button)) is { } close)
            return (ReaderPage.Popup, close.Object.Parent!.Name, Middle(close));
        if (layer.GetInChildren<UIDialogText>() is { } text)
            return text.State == DialogTextState.PostTyping && TapRhythm.IsDoubleTapOver ? (ReaderPage.Text, text.TmpText.Text, MiddleOfScreen) : null;
        if (screen.GetAllInChildren<UIDeviceView>().Find(static view => view.IsWaiting) is { } device)
            return (ReaderPage.Text, "", PlaceToTap(device));
        // Posters wait for a tap without a box.
        return StoryDisplayManager.Instance.UIManager is { ScreenBtn.IsWaiting: true } ? (ReaderPage.Text, "", MiddleOfScreen) : null;
    }

    /// <summary>On a telephone the middle may be a picture, which would open; a call and a search have a button for it.</summary>
    private static Vector2 PlaceToTap(UIDeviceView device) =>
        device.Object.GetInChildren<UIPhoneInputBox>() is { } hint ? Middle(hint)
        : device.Object.GetAllInChildren<Button>().LastOrDefault(CanTap) is { } button ? Middle(button) : MiddleOfScreen;

    /// <summary>The next thing on the list of a search, or the words that explain it.</summary>
    private static (ReaderPage, string, Vector2)? FindIn(SearchGameTrigger room)
    {
        if (MiniGameMain.RootUI?.GetInChildren<SearchGameTutorial>() is { } tutorial && tutorial.Object.GetInChildren<TapArea>() is { } words)
            return (ReaderPage.Popup, "tutorial", Middle(words));
        return room.GetNextItem() is { } thing && StoryScene.SceneCamera is { } camera
            ? (ReaderPage.Popup, thing.Name, camera.WorldToScreen(new Vector2(thing.Object.Position.X, thing.Object.Position.Y)))
            : null;
    }

    private static bool CanTap(Button button) => button.Interactable && button.ActiveAndEnabled && button.Object.Box.Height < HalfOfScreen;

    private static Vector2 Middle(Component part) => part.Object.Box.ToScreen(part.Object.Box.Area.Center);
}

public enum ReaderPage
{
    Text,
    Choice,
    Popup,
    End,
}
