using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>The story screen with the project's own views. The reader taps where the finger would.</summary>
internal sealed class ReadingScreen : IDisposable
{
    /// <param name="story">Whose people, places and sounds there are.</param>
    public ReadingScreen(int width = 1080, int height = 1920, string story = "S001")
    {
        World = new GameWorld(width, height);
        UseContent();
        TextEffectsSettings.Current.TypeWriterSpeed = TypingSpeed;
        DataEntityManager.Instance.Reload();
        DataEntityManager.Instance.EnableDebugStory(true);
        GameConfigManager.Instance.InitializeBaseInfo(new RpServerBaseInfoModel
        {
            Stories = [new StoryInfoModel { Code = story, Stacking = true, Chapters = [new ChapterInfo { ID = 1 }, new ChapterInfo { ID = 2 }] }],
        });
        TimeUtil.SetupStartPoint(new DateTime(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc));
        PlayerDataManager.Instance.Init(new PlayerModel { AssetModule = new AssetModule { Diamond = 20, LatestTicketRecoveryTime = TimeUtil.Timestamp } });
        (Director.StoryCode, Director.ChapterIndex) = (story, 1);
        Director.SDM.InitCurStoryChapter(story, 1);
        DataEntityManager.Instance.EnterStory(story);
        Director.StoryConfig = ResourcesAsset.Load<StoryConfig>($"Stories/StoryConfig/{story}.config");
        foreach (var scene in (string[])["LobbyScene", "StoryScene"])
            Scenes.Register(scene, static () => { });
        UIChiefDirector.Load();
        ResourcesAssetHelper.LoadGameObject("Scenes/StoryScene");
        UIChiefDirector.Instance!.LoadStoryScene();
        UIChiefDirector.Instance.LoadStoryTopBar();
        World.Host.Step();
        StoryScene.SceneCamera!.Object.SetActive(true);
    }

    /// <summary>Letters a second: tests know how long they must wait, however fast texts are typed for players.</summary>
    internal const float TypingSpeed = 45;

    /// <summary>All that comes with the program, in place of a world's empty tables.</summary>
    public static void UseContent() =>
        Assert.True(ResourcesAsset.UseServed(ProjectFolder.ServedContent), "There is no built content: scripts/content build");

    public GameWorld World { get; }

    public StoryDirector Director => StoryDirector.Instance;

    /// <summary>The line that the story stands at, counted from 1.</summary>
    public int Line => Director.ScriptInterpreter.CurLineComp?.TextLineCount - 1 ?? 0;

    /// <summary>What the open dialogue box shows by now.</summary>
    public string Text => Shown<UIDialogText>() is { TmpText: { Alpha: > 0 } label } ? Visible(label) : "";

    public int Diamonds => PlayerDataManager.Instance.Diamond;

    /// <summary>Starts a chapter with these lines.</summary>
    public void Read(params string[] lines)
    {
        // A story scene begins with nothing of the one before.
        StoryDisplayManager.Instance.UIManager?.CloseAllUI();
        Director.RunChapter($"*Start\n{string.Join('\n', lines)}\n*Finish\n");
    }

    public void Run(float seconds) => World.Host.Run(seconds);

    /// <summary>Anywhere on the picture, where no button is.</summary>
    public void Tap() => World.Host.Tap(new Vector2(Screen.Width / 2f, Screen.Height * 0.7f));

    /// <summary>Players read first: a view that has just come takes no taps yet.</summary>
    public void Tap(SceneObject target)
    {
        for (var i = 0; i < 12 && IsShielded(target); i++)
            Run(0.1f);
        TapAtOnce(target);
    }

    public void TapAtOnce(SceneObject target) => World.Host.Tap(target.Box.ToScreen(target.Box.Area.Center));

    private static bool IsShielded(SceneObject target)
    {
        var at = target;
        while (at is not null && at.Find("TopMask")?.Get<UnreadShield>() is not { IsDown: false })
            at = at.Parent;
        return at is not null;
    }

    /// <summary>On any layer; null while it doesn't show.</summary>
    public SceneObject? Button(string name) => UIChiefDirector.Instance!.Object.GetAllInChildren<Button>().Find(button => button.Name == name)?.Object;

    /// <summary>An option of the choice on screen, whether it shows yet or not.</summary>
    public UIChoiceBtnModern Option(string letter) => UIStoryScene.UIDialogue!.GetAllInChildren<UIChoiceBtnModern>(includeInactive: true).First(button => button.ChoiceLetter == letter);

    public T? Shown<T>() where T : Component => UIStoryScene.UIDialogue!.Parent!.GetInChildren<T>();

    public IEnumerable<Label> Labels => UIStoryScene.UIDialogue!.Parent!.GetAllInChildren<Label>();

    /// <summary>The server takes the price of an option, and the game doesn't note it.</summary>
    public void PayUnseen(int price, string tag, string letter)
    {
        var before = Diamonds;
        PlayerDataManager.Instance.RecallPaidChoice(price, Director.StoryCode, Director.ChapterIndex, tag, letter, static () => { }, static () => { });
        Run(0.2f);
        Assert.Equal(before - price, Diamonds);
    }

    public void Dispose() => World.Dispose();

    private static string Visible(Label label) => label.Layout.Text[..Math.Min(label.Reveal, label.Layout.Text.Length)];
}
