using Fablet.Engine;

namespace Fablet.GameTests;

public sealed class ScreenTests : IDisposable
{
    private readonly StoryStage stage = new();
    private readonly StoppingDisplay display;

    public ScreenTests()
    {
        display = new SceneObject("display").Add<StoppingDisplay>();
        stage.Assets["UI/Widgets/Stories/Common/ScreenBtn"] = StoryStage.Template<UIScreenBtn>();
    }

    public void Dispose() => stage.Dispose();

    /// <summary>Who comes back to a chapter sees what they left.</summary>
    [Fact]
    public void AReopenedChapterLooksAsItWasLeft()
    {
        var script = Chapter.Load("staging.fablet");
        stage.Begin(script);
        for (var line = NextDialogue(); line is not null; line = NextDialogue())
        {
            var (left, text) = (Screen(), line.RawDialogue);
            stage.Begin(script, isNew: false);
            var reopened = NextDialogue();
            Assert.Equal($"{text}\n{left}", $"{reopened?.RawDialogue}\n{Screen()}");
            stage.Director.ScriptInterpreter.EndDialog(reopened!);
        }
        Assert.True(stage.Director.IsEnding());
    }

    private LineDialogue? NextDialogue()
    {
        stage.World.Host.RunUntil(() => display.Shown is not null || stage.Director.IsEnding());
        stage.World.Host.Run(1);
        var shown = display.Shown;
        display.Shown = null;
        return shown;
    }

    private string Screen() => string.Join('\n', [
        display.Background,
        $"{stage.Display.CamManager.CurrentCharacterModelZoom} {stage.Display.CamManager.CurrentSceneModelZoom}",
        $"{stage.Display.Object.Get<StoryUIContextBase>()}",
        string.Join(' ', stage.Display.EffectManager.PlacedEffects.Order()),
    ]);

    /// <summary>Waits at each line of dialogue, whatever box shows it.</summary>
    public sealed class StoppingDisplay : StoryDisplayManager
    {
        public LineDialogue? Shown { get; set; }

        public string Background { get; private set; } = "";

        public override void RefreshBG(LineScene line, Action? onDone)
        {
            ShowBackground(line);
            base.RefreshBG(line, onDone);
        }

        public override void InstantRefreshBG(LineScene line)
        {
            ShowBackground(line);
            base.InstantRefreshBG(line);
        }

        public override void DisplayDialogue(LineDialogue line)
        {
            base.DisplayDialogue(line);
            Shown = line;
        }

        private void ShowBackground(LineScene line)
        {
            Background = line.SceneName;
            CamManager.ResetCameraState();
        }
    }
}
