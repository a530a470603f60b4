using Fablet.Engine;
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
    public void MessagesAreThereAsTheyWere(bool isThere, params string[] lines)
    {
        ComeBackHere(lines);
        Assert.Equal(isThere, UIChiefDirector.Instance!.Object.GetAllInChildren<Label>().Exists(static label => label.Text == "News."));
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
    public void AVideoCallShowsTheRoomInWhichItBegan()
    {
        ComeBackHere("*Scene (Time 0) keeper_kitchen", "*AddVideoCall In", "#VideoCallTop harbour_dusk Anna Right", "Anna: News.", "*Scene (Time 0) name_archive", "Anna: Here.", "*RemoveVideoCall");
        Assert.Equal("keeper_kitchen", VideoSceneManager.Instance!.BottomScene._CurScene?.Name);
    }

    private void ComeBackHere(params string[] lines)
    {
        screen.Read(lines);
        for (var i = 0; i < 30 && screen.Text != "Here."; i++)
        {
            if (screen.Button("Answer") is { } answer)
                screen.Tap(answer);
            else
                screen.Tap();
            screen.Run(0.5f);
        }
        for (var visit = 0; visit < 2; visit++)
        {
            Assert.Equal("Here.", screen.Text);
            screen.Read(lines);
            screen.Run(2.5f);
        }
    }
}
