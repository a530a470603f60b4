using Fablet.Engine;
using Quorvel.Config;
using Quorvel.Scene;

namespace Fablet.GameTests;

public sealed class StoryDisplayTests : IDisposable
{
    private static readonly List<string> Transcript = [];
    private readonly StoryStage stage = new();

    public StoryDisplayTests() => Transcript.Clear();

    public void Dispose() => stage.Dispose();

    /// <summary>Every animation ends somewhere: in the story that began it, or nowhere.</summary>
    [Fact]
    public void AStoryCanBeLeftAtAnyMoment()
    {
        for (var frames = 0; frames < 40; frames++)
        {
            stage.Begin("*Scene room", "*Delay 0.1", "*ModelZoom Close", "*AddEffect Scene_Rain 0.2", "*CameraMove Right InOutSine 2",
                "*AddChat Anna", "*Delay 0.1", "*RemoveChat", "*StartLookChoice MC", "*StartHairChoice", "#Choice_hair", "A. Short (File bob)",
                "*EndHairChoice", "*EndLookChoice", "*Delay 0.1", "*CameraZoom 2 0.1", "*Delay 9");
            stage.World.Host.Run(frames / 60f);
            stage.Director.SwitchSceneFromStory(ESceneType.Lobby, withLoadingView: false);
            stage.World.Host.Run(0.1f);

            stage.Begin("*Delay 9", "*Delay 9");
            stage.World.Host.Run(1);
            Assert.Equal(0, stage.Director.SDM.CurChapterLine);
            Assert.Equal(2, stage.Director.ScriptInterpreter.CurLineComp!.TextLineCount);
        }
    }

    [Fact]
    public void EffectsFadeRestartAndEndByThemselves()
    {
        stage.Assets["VFX/Scene/D001/Scene_Rain"] = StoryStage.Template<Traced>("""<clips><state name="in" default="true"/><state name="out" duration="0.2"/></clips>""");
        stage.Assets["Settings/GlobalSettings"] = new Quorvel.GlobalSettings { effectOutTime = 0.2f };
        stage.Begin("*AddEffect Scene_Rain 1", "*Delay 0.5", "*AddEffect Scene_Rain 1", "*Delay 0.8", "*RemoveEffect Scene_Rain", "*AddEffect Scene_Rain",
            "*Delay 9");

        stage.World.Host.Run(1.2f); // the first second is over, but the effect began anew meanwhile
        Assert.Equal(["on", "off", "on"], Transcript);
        stage.World.Host.Run(1);
        // The one added while the first fades is another and stays.
        Assert.Equal(["on", "off", "on", "on", "off"], Transcript);
        Assert.Equal(["Scene_Rain"], stage.Display.EffectManager.PlacedEffects);
    }

    /// <summary>A closer shot comes when the speaker stands, and the box after it; a wider one at once.</summary>
    [Fact]
    public void CloserShotsWaitForTheNextSpeaker()
    {
        stage.Assets["Settings/ZoomSettings"] = new Quorvel.ZoomSettings { ModelZoomDuration = 0.3f };
        stage.Begin("*ModelZoom Close", "*Delay 0.1", "*Delay 9");
        stage.World.Host.Run(0.3f);
        Assert.Equal(ModelZoom.Full, stage.Display.CamManager.CurrentCharacterModelZoom);

        stage.Display.MakeInstantContextTransition<TracedContext, CharacterDisplayContextDefault>(new LineDialogue());
        stage.Display.DisplayDialogue(new LineDialogue());
        stage.World.Host.Run(0.1f);
        Assert.Equal(ModelZoom.Close, stage.Display.CamManager.CurrentCharacterModelZoom);
        Assert.Equal(["closed"], Transcript);
        stage.World.Host.Run(0.3f);
        Assert.Equal(["closed", "shown"], Transcript);
    }

    [Fact]
    public void ARestartedChapterForgetsTheShotThatWaited()
    {
        stage.Begin("*Delay 0.1", "*ModelZoom Close", "*Delay 9");
        stage.World.Host.Run(0.3f);
        stage.Director.RestartChapter();

        stage.Display.MakeInstantContextTransition<TracedContext, CharacterDisplayContextDefault>(new LineDialogue());
        stage.Display.DisplayDialogue(new LineDialogue());
        stage.World.Host.Run(0.05f);
        Assert.Equal(["shown"], Transcript);
    }

    /// <summary>Not even a reader who comes back to a chapter with a damaged picture is shut out.</summary>
    [Fact]
    public void WhatFailsInAReplayCostsOnlyItself()
    {
        string[] lines = ["*Scene room", "*PlayMusic calm", "*Delay 0.1", "*Delay 9"];
        stage.Begin(lines);
        stage.World.Host.Run(0.5f);
        ResourcesAsset.Source = static (_, path) => path.StartsWith("Scenes/") ? throw new InvalidDataException("damaged") : null;
        stage.Begin($"*Start\n{string.Join('\n', lines)}\n*Finish\n", isNew: false);
        Assert.Equal(5, stage.Director.ScriptInterpreter.CurLineComp!.TextLineCount);
    }

    [Fact]
    public void ViewsFollowAChapterUntilOneLeadsOn()
    {
        EndAChapter();
        stage.World.Host.Run(2);

        Assert.Equal(["view of D001 1", "view of D001 1", "final"], Transcript);
        Assert.Equal("LobbyScene", Scenes.Current);
        Assert.Equal(2, stage.Director.SDM.CurChapterIndex);
    }

    [Fact]
    public void TheLastViewThatOpensLeadsOn()
    {
        EndAChapter();
        stage.Assets.Remove($"UI/Widgets/Stories/Modern/Completion/{ChapterCompleteView.UIItemGainView}_Modern");
        stage.World.Host.Run(2);
        Assert.Equal(["view of D001 1", "final"], Transcript);
    }

    [Fact]
    public void WhoLeavesTheEndOfAChapterIsNotCalledBackToTheLobby()
    {
        EndAChapter();
        stage.World.Host.Run(0.05f);
        stage.Director.SwitchSceneFromStory(ESceneType.Story, withLoadingView: false);
        stage.World.Host.Run(2);
        Assert.Equal("StoryScene", Scenes.Current);
    }

    [Fact]
    public void AChapterWithoutLinesLeadsBackToTheLobby()
    {
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Story, withLoadingView: false);
        stage.Director.InitStory();
        stage.World.Host.Run(0.5f);
        Assert.Equal("LobbyScene", Scenes.Current);
    }

    private void EndAChapter()
    {
        stage.Director.StoryConfig = new StoryConfig { _completeViews = [ChapterCompleteView.UIIntimacyView, ChapterCompleteView.UIItemGainView] };
        foreach (var view in stage.Director.StoryConfig.CompleteViews)
            stage.Assets[$"UI/Widgets/Stories/Modern/Completion/{view}_Modern"] = StoryStage.Template<TracedView>();
        stage.Begin(["*Delay 0"]);
    }

    public sealed class Traced : Component
    {
        protected override void OnEnable() => Transcript.Add("on");

        protected override void OnDisable() => Transcript.Add("off");
    }

    public sealed class TracedContext : StoryUIContextDefault
    {
        public override void DisplayDialogue(LineDialogue ld) => Transcript.Add("shown");

        public override void CheckCloseCurrentDialogue(LineDialogue ld) { }

        public override void CloseCurDialogue() => Transcript.Add("closed");
    }

    /// <summary>Closes itself after a while; the last one leads to the lobby.</summary>
    public sealed class TracedView : UICompleteViewBase
    {
        public override void Init()
        {
            Transcript.Add($"view of {_storyCode} {_endChapterIndex}");
            DODelay(0.1f, PostClose);
        }

        public override void SetAsFinalView(Action homeCallback, Action nextCallback)
        {
            Transcript.Add("final");
            homeCallback();
        }
    }
}
