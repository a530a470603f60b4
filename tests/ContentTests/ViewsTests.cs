using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Config;
using Quorvel.UI;

namespace Fablet.Content.Tests;

/// <summary>The project's own views, as they are packed for the program.</summary>
public sealed class ViewsTests : IDisposable
{
    private readonly List<string> faults = [];
    private readonly HeadlessHost host = new();

    public ViewsTests()
    {
        Assert.True(ResourcesAsset.UseServed(ProjectFolder.ServedContent), "There is no built content: scripts/content build");
        Log.Written += Listen;
    }

    public void Dispose()
    {
        Log.Written -= Listen;
        SimpleSingletons.DestroyAll();
        host.Dispose();
    }

    [Fact]
    public void AQuestionIsAnsweredWhenItHasGone()
    {
        UIChiefDirector.Load();
        var answers = new List<string>();
        var question = UIPopCommonWarning.CreateView("RESTART_WARNING_TITLE", "", "BTN_YES", "BTN_NO", bSingleButton: false)!;
        question.RegisterButton(() => answers.Add("yes"), () => answers.Add("no"));
        question.Open();
        host.Run(Arrival.UnreadSeconds + 0.1f);

        Assert.Equal("Begin again?", question.Object.FindDeep("Content")!.Get<Label>()!.Text);
        var yes = question.Object.FindDeep("DoubleOk")!;
        Assert.Equal("Yes", yes.Find("Label")!.Get<Label>()!.Text);
        host.Tap(yes.Box.ToScreen(Vector2.Zero));
        Assert.Empty(answers);
        host.Run(0.5f);
        Assert.Equal(["yes"], answers);
        Assert.False(question.Alive());
        Assert.Empty(faults);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheGoldAnswerStandsOnTheRightAndLosesNothing(bool isCareful)
    {
        UIChiefDirector.Load();
        var question = UIPopCommonWarningMin.CreateView("RESTART_WARNING_TITLE", "", "BTN_YES", "BTN_NO", bSingleButton: false, isCareful: isCareful)!;
        question.Open();
        host.Run(0.5f);
        var (yes, no) = (question.Object.FindDeep("DoubleOk")!, question.Object.FindDeep("Cancel")!);
        var gold = isCareful ? no : yes;
        Assert.Equal((isCareful, Color.Parse("#FFD377")), (yes.LocalPosition.X < no.LocalPosition.X, gold.Get<Image>()!.Fill.From));
    }

    [Theory]
    [InlineData("DoubleOk", true)]
    [InlineData("Cancel", false)]
    public void AFullDiskTakesDownloadsOnlyIfThePlayerAgrees(string answer, bool isTaken)
    {
        var previous = Storage.PersistentFolder;
        Storage.PersistentFolder = Directory.CreateTempSubdirectory("fablet-full-").FullName;
        try
        {
            PersistentFileUtil.CreateDirectory("ResourcesAsset");
            PersistentFileUtil.WriteAllText("ResourcesAsset/story", new string('x', 2500));
            UIChiefDirector.Load();
            PersistentFileUtil.OnDiskFull();
            PersistentFileUtil.OnDiskFull();
            host.Run(Arrival.UnreadSeconds + 0.1f);
            var question = Assert.Single(Scenes.FindAll<UIPopCommonWarning>());
            Assert.Contains("2.5K bytes", question.Object.FindDeep("Content")!.Get<Label>()!.Text);
            host.Tap(question.Object.FindDeep(answer)!.Box.ToScreen(Vector2.Zero));
            host.Run(0.5f);
            Assert.Equal((!isTaken, isTaken), (PersistentFileUtil.Exists("ResourcesAsset/story"), GameLoop.ExitCode is not null));
        }
        finally
        {
            Directory.Delete(Storage.PersistentFolder, recursive: true);
            Storage.PersistentFolder = previous;
        }
    }

    /// <summary>Ids in views are in capitals; what isn't is a sample of what the game puts there.</summary>
    [Fact]
    public void EveryTextOfAViewIsThereInEnglishAndFrench()
    {
        // As the start-up does, which brings the stories' names.
        DataEntityManager.Instance.Reload();
        var views = AssetBundleLoader.PathsOf(AssetKind.View).Select(ResourcesAsset.Load<SceneObject>).OfType<SceneObject>();
        var ids = views.SelectMany(static view => view.GetAllInChildren<UITextLocalization>(includeInactive: true)).Select(static text => text.GetLocalizeId())
            .Where(static id => id.Contains('_') && id == id.ToUpperInvariant() && !id.Contains(' ')).Distinct().ToList();
        Assert.Contains("BTN_CONFIRM", ids);
        Assert.DoesNotContain(ids, static id => DataEntityManager.Instance.GetAllTranslateText(id)!.Count < 2);
    }

    [Fact]
    public void TipsComeOneAfterTheOtherOverWhatIsOpen()
    {
        UIChiefDirector.Load();
        var question = UIPopCommonWarning.CreateView("RESTART_WARNING_TITLE", "", "", "", bSingleButton: true)!;
        question.Open();
        host.Run(0.3f);
        foreach (var tip in new[] { "First", "Second", "First", "Second" })
            UITipCache.Instance.AddTipsDict(tip, asItIs: true);
        host.Run(0.3f);
        Assert.Equal("First", Tip()!.GetInChildren<Label>()!.Text);

        host.RunUntil(() => Tip()?.GetInChildren<Label>()!.Text == "Second", 4);
        host.Tap(question.Object.FindDeep("SingleOk")!.Box.ToScreen(Vector2.Zero));
        host.Run(0.3f);
        Assert.False(question.Alive());
        Assert.True(host.RunUntil(() => Tip() is null, 4));
        host.Run(1);
        Assert.Null(Tip());

        static UIPopCommonTip? Tip() => Scenes.FindFirst<UIPopCommonTip>();
    }

    [Fact]
    public void ALockedScreenTakesNoTapsAndSaysLaterThatItWaits()
    {
        UIChiefDirector.Load();
        var taps = 0;
        var question = UIPopCommonWarning.CreateView("RESTART_WARNING_TITLE", "", "", "", bSingleButton: true, exitAfterOK: false)!;
        question.RegisterButton(() => taps++, null);
        question.Open();
        host.Run(0.3f);
        var ok = question.Object.FindDeep("SingleOk")!.Box.ToScreen(Vector2.Zero);
        var sign = UIChiefDirector.Instance!.Object.FindDeep("Waiting")!;

        TamberEventManager.Raise(FullScreenLock.LockEvent);
        host.Tap(ok);
        host.Run(1.8f);
        Assert.Equal((0, false), (taps, sign.ActiveSelf));
        host.Run(0.3f);
        Assert.True(sign.ActiveInHierarchy);

        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        host.Tap(ok);
        Assert.Equal((1, false), (taps, sign.ActiveSelf));
    }

    [Fact]
    public void OneFingerCountsUnlessAViewAsksForMore()
    {
        UIChiefDirector.Load();
        host.Step();
        Assert.False(Input.IsMultiTouch);
        TamberEventManager.Raise(new ChangeMultiTouchEvent { Enable = true });
        Assert.True(Input.IsMultiTouch);
    }

    private void Listen(LogLine line)
    {
        if (line.Level >= LogLevel.Error)
            faults.Add(line.Text);
    }
}
