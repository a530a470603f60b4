using System.Numerics;
using Fablet.Engine;
using Quorvel.Scene;

namespace Fablet.GameTests;

/// <summary>
/// Speakers, shots and camera moves of the project's own story. The pictures lie next to the tests in "staging": look at them after a change
/// of the tuning or the art.
/// </summary>
public sealed class StagingGallery
{
    private static readonly string[] Talk =
    [
        "Anna{Position Left}: You came!", "Theo: So did you.", "Narrator: Nobody else did.",
        "*ModelZoom Half", "Anna{Position Left}(smile): Closer.", "Theo(smile): And closer.",
        "*ModelZoom Close", "Theo(sad): Too close.", "Anna{Position Left}(amazed): Is it?",
        "*ModelZoom LowHalf", "Anna{Position Left}: Better.", "Theo{Position Middle}: Much better.",
        "*ModelZoom Full", "Theo: Well.",
    ];

    public static TheoryData<string, int, string[]> Scenes => new()
    {
        { "kitchen", 864, ["*Scene keeper_kitchen", .. Talk] },
        { "kitchen", 1200, ["*Scene keeper_kitchen", .. Talk] },
        { "harbour", 960, ["*Scene (Position Left) harbour_dusk", .. Talk, "*CameraMove Right", "Anna{Position Left}: Look, the light!", "Theo: What light?"] },
    };

    [Theory]
    [MemberData(nameof(Scenes))]
    public void FacesAreInTheFrameAndNothingJumps(string name, int height, string[] lines)
    {
        using var screen = new ReadingScreen(540, height);
        screen.Read(lines);
        var places = new Dictionary<string, float>();
        var line = 0;
        for (var picture = 1; line < lines.Length; picture++)
        {
            for (var frame = 0; frame < 150; frame++)
            {
                screen.Run(0);
                AssertBackgroundFillsTheScreen();
                AssertNothingJumps();
                if (frame == 12)
                    Save("coming");
            }
            line = screen.Line;
            Save($"{line}");
            AssertFaceIsInFrame();
            if (line == lines.Length)
                return;
            screen.Tap();
            places.Clear();

            void Save(string moment) =>
                screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "staging", $"{name} {height} {picture:00} {moment}.png"));
        }

        void AssertBackgroundFillsTheScreen()
        {
            var picture = StoryScene.SceneParent!.GetInChildren<SpriteRenderer>()!;
            var (seen, there) = (StoryScene.SceneCamera!.View, picture.Bounds.Transform(picture.Object.WorldMatrix));
            Assert.True(seen.X > there.X - 0.01f && seen.Right < there.Right + 0.01f && seen.Y > there.Y - 0.01f && seen.Top < there.Top + 0.01f,
                $"Line {screen.Line}: the background ends within the screen: {seen} of {there}");
        }

        void AssertNothingJumps()
        {
            Follow("background", StoryScene.SceneCamera!.WorldToScreen(Vector2.Zero).X);
            foreach (var figure in OnStage())
                if (figure.Alpha > 0.2f)
                    Follow(figure.CharName, StoryScene.CharacterCamera!.WorldToScreen(figure.Object.ToWorld(Vector2.Zero)).X);
                else
                    places.Remove(figure.CharName);
        }

        void Follow(string what, float x)
        {
            Assert.True(!places.TryGetValue(what, out var before) || Math.Abs(x - before) < 40, $"Line {screen.Line}: {what} jumps from {before} to {x}.");
            places[what] = x;
        }

        void AssertFaceIsInFrame()
        {
            foreach (var face in OnStage().SelectMany(static figure => figure.Object.GetAllInChildren<SpriteRenderer>()).Where(static piece => piece.Name.Contains("_face_")))
            {
                var (seen, there) = (StoryScene.CharacterCamera!.View, face.Bounds.Transform(face.Object.WorldMatrix));
                Assert.True(there.X > seen.X && there.Right < seen.Right && there.Top < seen.Top, $"Line {screen.Line}: {face.Name} is cut off: {there} of {seen}");
            }
        }

        static IEnumerable<CharacterBase> OnStage() => StoryScene.CharacterParentNormal!.GetAllInChildren<CharacterBase>();
    }
}
