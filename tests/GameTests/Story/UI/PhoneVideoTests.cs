using Fablet.Engine;
using Quorvel;
using Quorvel.Config;

namespace Fablet.GameTests;

public sealed class PhoneVideoTests
{
    [Fact]
    public void WhoChangesDuringACallIsSeenToChange()
    {
        using var screen = new ReadingScreen(720, 1280, "S003");
        screen.Read("*Scene (Time 0) garage_room", "*AddVideoCall In", "#VideoCallTop tide_pier Mira Right", "Mira: Wait.", "*ChangeAppearance Mira (Outfit home)", "Mira: Better.",
            "*RemoveVideoCall");
        screen.Run(2);
        screen.Tap(Scenes.FindFirst<UIVideoView>()!.Object.FindDeep("Answer")!);
        Assert.True(screen.World.Host.RunUntil(() =>
        {
            screen.Tap();
            return screen.Director.ScriptInterpreter.CurLineComp is LineDialogue { RawDialogue: "Better." };
        }));
        Assert.Equal("home", VideoSceneManager.Instance!.TopChar!.GetCharacterDataAsClosetData()!.CurOutfit);
    }

    [Fact]
    public void ACallIsTakenHeardAndEnded()
    {
        using var screen = new ReadingScreen(720, 1280, "S003");
        screen.Read("*Scene (Time 0) garage_room", "*AddVideoCall In", "#VideoCallTop tide_pier Mira Right", "Mira: Don’t turn round.", "MC: Why?", "*RemoveVideoCall");
        screen.Run(2);
        var usual = Scenes.FindFirst<UIVideoView>()!;
        var call = (LineGroupVideoCall)screen.Director.ScriptInterpreter.CurLineList![0].Parent!;
        usual.Object.SetActive(false);
        var answered = 0;
        TamberEventManager.EventDelegate<AnswerVideoCallEvent> count = _ => answered++;
        TamberEventManager.AddListener(count);

        var phone = ResourcesAsset.Load<UIPhoneVideo>(ResourcesRoute.UIWidget("Modern", "VideoDialogue/UIPhoneVideo"))!.Instantiate(StoryUIManager.StoryMiddleUISafeRoot!);
        phone.Init(call);
        phone.ShowPhone();
        screen.Run(1.2f);
        Save("rings");
        screen.Tap(phone.Object.FindDeep("Answer")!);
        screen.Run(0.7f);
        Assert.Equal(1, answered);
        foreach (var line in call.LineChildren.OfType<LineDialogue>())
        {
            phone.DisplayDialogue(line);
            screen.Run(1.5f);
            Save(line.IsMC ? "own" : "other");
            Assert.Equal(line.RawDialogue, Assert.Single(phone.Object.GetAllInChildren<UIDialogText>()).TmpText.Text);
        }
        phone.OnClickHangupBtn();
        screen.Run(1.2f);
        Save("ended");
        Assert.True(phone.Object.Box.AnchoredPosition.Y < -1000);
        TamberEventManager.RemoveListener(count);
        Assert.Empty(screen.World.Faults);

        void Save(string name) => screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "devices", $"phone video {name}.png"));
    }
}
