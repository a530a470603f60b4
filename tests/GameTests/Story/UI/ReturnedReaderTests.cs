using Fablet.Engine;
using Quorvel.Scene;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>Who leaves at the words "Here." and comes back finds what stood around them, and nothing that was gone.</summary>
public sealed class ReturnedReaderTests : IDisposable
{
    private readonly ReadingScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Theory]
    [InlineData(true, "*AddChat (Theo)", "*AutoPlay On", "Theo: News.", "*AutoPlay Off", "Narrator: Here.", "*RemoveChat")]
    [InlineData(true, "*AddSearchText (Content News.)", "Narrator: Here.")]
    [InlineData(false, "*AddSearchText (Content News.)", "*Scene (Time 0.5) harbour_dusk", "Narrator: Here.")]
    [InlineData(false, "*AddPopup (Content News.)", "*AddPopup (Type Achievement|Title Good|Content News.)", "*RemovePopup", "Narrator: Here.")]
    [InlineData(false, "*StartShowAppearance Anna (Outfit palm)", "*AddPopup (Content News.)", "*EndShowAppearance", "Anna: Here.")]
    public void MessagesAreThereAsTheyWere(bool isThere, params string[] lines)
    {
        ComeBackHere(lines);
        Assert.Equal(isThere, Shows("News."));
    }

    [Fact]
    public void ALetterWaitsWhileSomebodySpeaks()
    {
        ComeBackHere("*StartWriteLetter", "*WriteLetter (Type Headline): Dear Theo,", "Narrator: Here.", "*EndWriteLetter");
        Assert.False(screen.Button("Next")!.Get<Button>()!.Interactable);
    }

    [Fact]
    public void ThePlaceStaysToWhichABroadcastWent()
    {
        ComeBackHere("*Scene (Time 0) keeper_kitchen", "*AddTV (Scene harbour_dusk|Char Anna Left)", "Anna: News.", "*Scene (Time 0) name_archive", "Anna: News.", "*RemoveTV", "Narrator: Here.");
        Assert.Equal("name_archive", StoryDisplayManager.Instance.CurSceneName);
    }

    [Fact]
    public void ACloserShotIsTakenAlsoInABroadcast()
    {
        ComeBackHere("*Scene (Time 0) keeper_kitchen", "Theo: News.", "*ModelZoom Close", "*AddTV (Scene harbour_dusk|Char Anna Left)", "Anna: Here.", "*RemoveTV");
        Assert.Equal(ModelZoom.Close, StoryDisplayManager.Instance.CamManager.CurrentCharacterModelZoom);
    }

    [Fact]
    public void AVideoCallShowsTheRoomInWhichItBegan()
    {
        ComeBackHere("*Scene (Time 0) keeper_kitchen", "*AddVideoCall In", "#VideoCallTop harbour_dusk Anna Right", "Anna: News.", "*Scene (Time 0) name_archive", "Anna: Here.", "*RemoveVideoCall");
        Assert.Equal("keeper_kitchen", VideoSceneManager.Instance!.BottomScene._CurScene?.Name);
    }

    [Theory]
    [InlineData("*AddEffect Screen_Ink", "Theo: News.", "*Scene (Time 0) lantern_room", "Narrator: Here.")]
    [InlineData("*AddTV (Scene harbour_dusk|Char Anna Left)", "*Scene (Time 0|ModelZoom Close) name_archive", "Anna: News.", "*RemoveTV", "Theo: Here.")]
    [InlineData("*AddTV (Scene harbour_dusk|Char Anna Left)", "Anna(smile): News.", "*ChangeBody Theo Anna", "*AddEffect Screen_Ink", "Narrator: Here.", "*RemoveTV")]
    [InlineData("*AddComputerSearch Anna", "Narrator: News.", "*ChangeBody Anna Theo", "Narrator: Here.", "*RemoveComputerSearch")]
    [InlineData("*ModelZoom Close", "*CameraZoom 1.3 0.5", "*AddPhoneCall On Theo", "Theo: News.", "*RemovePhoneCall", "Narrator: Here.")]
    [InlineData("Anna{Position Left}: News.", "Anna(smile): News.", "*AddSearchText (Content Here.)", "Anna: News.")]
    [InlineData("Anna{Position Left}(smile): News.", "*ChangeSceneAnim (Anim out)", "*AddPopup (Content News.)", "*OpenPoster Anna", "Anna{Position Right}: Here.")]
    [InlineData("*ModelZoom Close", "*AddTV (Scene harbour_dusk|Char Anna Left)", "*AddEffect Screen_Ink", "Anna: Here.", "*RemoveTV")]
    [InlineData("*Scene (Time 0) harbour_dusk", "*AddComputerSearch Theo", "*CameraMove Middle", "Narrator: News.", "*ModelZoom Close", "*RemoveComputerSearch", "Anna: Here.")]
    [InlineData("*StartWriteLetter", "*WriteLetter: News.", "Anna{Position Left}: News.", "Anna: Here.", "*EndWriteLetter")]
    [InlineData("*AddPhoneCall On Theo", "Anna{Position Left}|Think: News.", "Theo: Here.", "*RemovePhoneCall")]
    [InlineData("Anna{Position Left}: News.", "*AddVideoCall In", "#VideoCallTop harbour_dusk Anna Right", "*StartChoice", "Narrator: Well?", "#Choice_well", "A. Yes", "A", "*EndChoice", "Anna: Here.", "*RemoveVideoCall")]
    [InlineData("*ModelZoom Close", "*AddTV (Scene harbour_dusk|Char Anna Left)", "Anna: News.", "*StartShowAppearance Anna (Outfit palm)", "Narrator: News.", "*EndShowAppearance", "*ChangeBody Theo Theo", "Narrator: Here.", "*RemoveTV")]
    [InlineData("*ModelZoom LowHalf", "Narrator: News.", "*AddAnim (File sea_walls)", "Anna: News.", "*RemoveAnim", "*AddComputerSearch Anna", "Narrator: Here.", "*RemoveComputerSearch")]
    [InlineData("Theo{Position Left}: News.", "*AddPhoneCall On Theo", "Theo|Think: News.", "*ClearDialogue", "*RemovePhoneCall", "Narrator: Here.")]
    [InlineData("*AddPhoneCall On Theo", "Anna{Position Left}|Think: News.", "*RemovePhoneCall", "*AddTV (Scene harbour_dusk|Char Anna Left)", "Anna: News.", "Anna: Here.", "*RemoveTV")]
    public void TheStageStandsAsItWasLeft(params string[] lines) => ComeBackHere(["*CameraZoom 1.3 0.5", "*Scene (Time 0|Position Middle) keeper_kitchen", .. lines]);

    private void ComeBackHere(params string[] lines)
    {
        screen.Read(lines);
        for (var i = 0; i < 30 && !Shows("Here."); i++)
        {
            if ((screen.Button("Answer") ?? screen.Shown<UIChoiceBtnModern>()?.Object) is { } answer)
                screen.Tap(answer);
            else
                screen.Tap();
            screen.Run(0.5f);
        }
        screen.Run(2);
        var left = Stage();
        for (var visit = 0; visit < 2; visit++)
        {
            Assert.True(Shows("Here."));
            screen.Read(lines);
            screen.Run(2.5f);
            Assert.Equal(left, Stage());
        }
    }

    private static bool Shows(string text) => UIChiefDirector.Instance!.Object.GetAllInChildren<Label>().Exists(label => label.Text == text);

    private static string Stage()
    {
        var display = StoryDisplayManager.Instance;
        var people = display.CharManager.CharacterStorage.GetAllCharacters().Where(static person => person.Object.ActiveInHierarchy)
            .Select(static person => $"{person.CharName} {person.CurEmotion} {person.Object.Position:0.0} {person.Object.LocalScale.X}").Order();
        return string.Join('\n', [display.CurSceneName, .. display.EffectManager.PlacedEffects.Order(), Place(StoryScene.SceneCamera!), Place(StoryScene.CharacterCamera!), .. people]);

        static string Place(Camera camera) => $"{camera.Size:0.0} {camera.Object.Position:0.0}";
    }
}
