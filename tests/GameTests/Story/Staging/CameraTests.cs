using Fablet.Engine;
using Quorvel;
using Quorvel.Scene;

namespace Fablet.GameTests;

public sealed class CameraTests : IDisposable
{
    private readonly Stage stage = new();

    private CameraManager Cameras => stage.Cameras;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void CamerasFollowTheSpeakerAndNeverLoseTheirPlace()
    {
        stage.Assets["Settings/ZoomSettings"] = Tuned("""
            { "ModelZoomData": [
              { "Type": "Full", "Direction": "Left", "CharacterCameraOrthosizeRatio": 1, "SceneCameraOrthosizeRatio": 1, "SwitchCharCameraOffset": 0.5 },
              { "Type": "Full", "Direction": "Center", "CharacterCameraOrthosizeRatio": 1, "SceneCameraOrthosizeRatio": 1 },
              { "Type": "Full", "Direction": "Right", "CharacterCameraOrthosizeRatio": 1, "SceneCameraOrthosizeRatio": 1, "SwitchCharCameraOffset": 0.5 },
              { "Type": "Close", "Direction": "Right", "CharacterCameraOrthosizeRatio": 0.5, "SceneCameraOrthosizeRatio": 0.75, "OffsetX": 1, "OffsetY": 2, "SwitchCharCameraOffset": 0.5 }
            ] }
            """);
        Cameras.DOSwitchCharMove(CameraMoveDirection.Right, 0.5f);
        Settle();
        Assert.Equal("scene 0.5 0 10.24, characters 0 0 9.6", Framing());

        Cameras.DoModelZoom(ModelZoom.Close, ModelZoomType.ChangeAll);
        Settle();
        Assert.Equal("scene 1.5 2 7.68, characters 1 2 4.8", Framing());
        // A look is chosen.
        Cameras.InstantZoomTo(new ScalingData(9, 0, 0));
        Cameras.InstantRevertCharCameraZoom();
        Assert.Equal("scene 1.5 2 7.68, characters 1 2 4.8", Framing());
        Cameras.DoModelZoom(ModelZoom.Full, ModelZoomType.CharacterOnly);
        Settle();
        Assert.Equal("scene 1.5 2 7.68, characters 0 0 9.6", Framing());
        Cameras.DoModelZoom(ModelZoom.Full, ModelZoomType.SceneOnly);
        Settle();
        Assert.Equal("scene 0.5 0 10.24, characters 0 0 9.6", Framing());

        // Quick taps turn the cameras before they have arrived.
        for (var i = 0; i < 9; i++)
        {
            Cameras.DOSwitchCharMove(i % 2 == 0 ? CameraMoveDirection.Left : CameraMoveDirection.Center, 0.5f);
            stage.World.Host.Run(0.1f);
        }
        Settle();
        Assert.Equal("scene -0.5 0 10.24, characters 0 0 9.6", Framing());
    }

    [Theory]
    [InlineData("Left", 1, 0)]
    [InlineData("Right", 1, 0)]
    [InlineData("Left_Middle", 3, 8.4)]
    [InlineData("Right", 3, 33.6)]
    public void AWideBackgroundHasFiveStops(string stop, int panels, float x) => Assert.Equal(x, Cameras.GetCameraMoveTargetValue(stop, panels), 3);

    [Theory]
    [InlineData("*CameraZoom 2 1 (0.5, 0.5)", "scene 0 0 5.12")]
    [InlineData("*CameraZoom 2 1 (0.25, 1)", "scene -4.2 10.24 5.12")]
    [InlineData("*CameraZoom 0 1", "scene 0 0 10.24")]
    public void AZoomBringsItsAnchorToTheMiddle(string line, string expected)
    {
        Cameras.DoCameraZoom(Stage.Line<LineCameraZoom>(line), isInstant: false);
        stage.World.Host.Run(1.1f);
        Assert.StartsWith(expected + ",", Framing());
        Cameras.Init();
        Cameras.InstantCameraZoom(Stage.Line<LineCameraZoom>(line));
        stage.World.Host.Run(0.1f);
        Assert.StartsWith(expected + ",", Framing());
    }

    [Fact]
    public void ASpecialFramingIsTakenBackOnce()
    {
        stage.Assets["Settings/ZoomSettings"] = Tuned("""{ "tvCharacterScaling": { "CameraSize": 12, "OffsetX": 1, "OffsetY": 2 } }""");
        Cameras.DoTVZoom(0);
        Settle();
        Assert.Equal("scene 0 0 10.24, characters 1 2 12", Framing());
        Cameras.DoRecoveryImmediately();
        Assert.Equal("scene 0 0 10.24, characters 0 0 9.6", Framing());
        Cameras.MoveCameraPosition(3);
        Cameras.DoRecoveryImmediately();
        Assert.Equal("scene 3 0 10.24, characters 0 0 9.6", Framing());
    }

    /// <summary>The story goes on where the cameras were going, not where they were on the way.</summary>
    [Fact]
    public void ASpecialFramingMayBeginWhileTheCamerasTurn()
    {
        stage.Assets["Settings/ZoomSettings"] = Tuned("""
            {
              "computerSearchCharacterScaling": { "CameraSize": 12 },
              "ModelZoomData": [
                { "Type": "Full", "Direction": "Center", "CharacterCameraOrthosizeRatio": 1, "SceneCameraOrthosizeRatio": 1 },
                { "Type": "Full", "Direction": "Right", "CharacterCameraOrthosizeRatio": 1, "SceneCameraOrthosizeRatio": 1, "OffsetX": 1, "SwitchCharCameraOffset": 0.5 }
              ]
            }
            """);
        Cameras.DOSwitchCharMove(CameraMoveDirection.Right, 0.5f);
        Settle();
        Assert.Equal("scene 1.5 0 10.24, characters 1 0 9.6", Framing());
        Cameras.DOCenterCameraAnimation(0.5f);
        Cameras.DoComputerSearchZoom(0);
        Settle();
        Cameras.DoRecoveryImmediately();
        Assert.Equal("scene 0 0 10.24, characters 0 0 9.6", Framing());
    }

    private static ZoomSettings Tuned(string json)
    {
        ZoomSettings.Clear();
        var settings = new ZoomSettings();
        var faults = new List<string>();
        RecordReader.Fill(settings, System.Text.Json.JsonDocument.Parse(json).RootElement, "test", null, faults);
        Assert.Empty(faults);
        return settings;
    }

    private void Settle() => stage.World.Host.Run(1);

    private static string Framing() => $"scene {Of(StoryScene.SceneCamera!)}, characters {Of(StoryScene.CharacterCamera!)}";

    private static string Of(Camera camera) => $"{camera.Object.Position.X:0.###} {camera.Object.Position.Y:0.###} {camera.Size:0.###}";
}
