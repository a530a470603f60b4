namespace Fablet.GameTests;

/// <summary>Every telephone, letter and screen of the stories, with short and long texts. The pictures lie next to the tests in "devices".</summary>
public sealed class DeviceGallery
{
    private const string Sentence = "Every harbour has one night it would rather forget, and ours comes back each year. ";

    private static readonly string[] Ask = ["*StartChoice", "Mira: What do you do with a bottle that knocks?", "#Choice_knock", "A. Let it in", "B. Wait until it has knocked three times, as one does (Cost Diamond 12)", "A", "B", "*EndChoice"];

    public static TheoryData<string, string[], float[]> States => new()
    {
        { "tv", ["*AddTV (Scene low_tide|Device OldTV|Item Live|Char Mira Left|Char Jonas Right)", "Jonas: The harbour office has no comment.", "Mira(angry)|Shout: We’re live, Jonas!", "Narrator: " + Sentence, .. Ask, "*RemoveTV"], [3, 3, 4, 3] },
        { "new tv", ["*AddTV (Scene tide_pier|Device NewTV|Char Mira Middle)", "Mira: " + Sentence + Sentence, "*RemoveTV"], [5] },
        { "video call", ["*AddVideoCall In", "#VideoCallTop tide_pier Mira Right", "Mira: Don’t turn round. There is a bottle standing on your windowsill.", "MC: " + Sentence, "Narrator: It knocks.", .. Ask, "*RemoveVideoCall"], [2, 4, 5, 3, 3] },
        { "written letter", ["*StartWriteLetter", "*WriteLetter (Type Headline): Dear tide,", "*WriteLetter: Every evening I lay the table for two. Who is the second plate for?",
            "*StartChoice (Type WriteLetter)", "MC|Think: It will keep something that I call “my”. This time I’m choosing.", "#Choice_price", "A. Offer it your Sunday", "B. Offer it your fear of deep water (Cost Diamond 12)", "A", "B", "*EndChoice",
            $"*WriteLetter: {Sentence}{Sentence}", $"*WriteLetter: {Sentence}{Sentence}", $"*WriteLetter: {Sentence}{Sentence}{Sentence}{Sentence}", "*WriteLetter (Type Signature): Upstairs", "*EndWriteLetter"], [2, 8, 2, 12, 12, 22, 3] },
        { "letter", ["*AddLetter", "Title:", "14 October", "Content:", "I don’t pray, and you’re nearer. Will my brother be all right?", "Signature:", "Yes.", "*RemoveLetter"], [3] },
        { "long letter", ["*AddLetter", "Title:", "14 October", "Content:", .. Enumerable.Repeat(Sentence + Sentence + Sentence, 7), "Signature:", "Yes.", "*RemoveLetter"], [3] },
        { "article", ["*AddArticle", "Title:", "Brack Sands Gazette, 4 October", "Content:", .. Enumerable.Repeat(Sentence + Sentence, 3), "*RemoveArticle"], [3] },
        { "chat", ["*AddChat (Mira)", "Mira: " + Sentence, "MC: No.", .. Enumerable.Repeat("Mira: " + Sentence, 4), .. Ask, "MC: " + Sentence, "*SendPicture Mira (File low_tide) #Pic_a", "*SendPicture Mira (File seashell_charm|Cost Diamond 9) #Pic_b", "Narrator: " + Sentence, "*RemoveChat"], [2, 1, 1, 1, 1, 1, 2, 2, 2, 2, 3] },
        { "call", ["*AddPhoneCall In Mira", "Mira: " + Sentence, "MC: " + Sentence, "Narrator: " + Sentence, .. Ask, "*RemovePhoneCall"], [2, 4, 5, 5, 3] },
        { "search", ["*AddComputerSearch", "Narrator: It hums.", "*PlaySearchView (Content how do I get a thing back from the sea when it has been gone for a year)", "*RemoveComputerSearch"], [2, 9] },
        { "whole video call", ["*AddVideoCall Out (Type FullRect)", "#VideoCallTop tide_pier Mira Right", "Mira: Look.", "MC: " + Sentence, "*RemoveVideoCall"], [3, 5] },
    };

    [Theory]
    [MemberData(nameof(States))]
    public void EverythingShowsWhole(string name, string[] lines, float[] pages)
    {
        foreach (var (width, height) in ((int, int)[])[(720, 1280), (720, 1600)])
        {
            using var screen = new ReadingScreen(width, height, "S003");
            screen.Read(["*Scene (Time 0) garage_room", .. lines]);
            for (var page = 0; page < pages.Length; page++)
            {
                screen.Run(pages[page]);
                screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "devices", $"{name} {height} {page + 1}.png"));
                if ((screen.Button("Answer") ?? screen.Button("Option1") ?? screen.Button("Search")) is { } answer)
                    screen.Tap(answer);
                else
                    screen.Tap();
            }
            Assert.Empty(screen.World.Faults);
        }
    }
}
