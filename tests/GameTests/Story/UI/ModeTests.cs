using Fablet.Engine;
using Quorvel.Config;

namespace Fablet.GameTests;

/// <summary>Telephones, letters and screens follow each other in any order, whoever reads and however fast.</summary>
public sealed class ModeTests
{
    private static readonly string[] Ask = ["*StartChoice", "Mira: Well?", "#Choice_well", "A. Yes", "B. No", "A", "B", "*EndChoice"];

    /// <summary>A new picture closes all that shows.</summary>
    private static readonly string[][] Modes =
    [
        ["Mira: Hello.", .. Ask],
        ["*AddChat tide (Mira)", "Mira: Hello.", "*Scene low_tide", .. Ask, "Narrator: Silence.", "*RemoveChat"],
        ["*AddSocialPlatform brack", "*AddTweet Mira (Tag Post_a): Hello.", "*Scene tide_pier", .. Ask, "*AddComment MC: Yes.", "*RemoveSocialPlatform"],
        ["*AddPhoneCall In Mira", "Mira: Hello.", .. Ask, "*RemovePhoneCall"],
        ["*AddPhoneCall Out Mira (Type Custom|Name Home)", "Mira: Hello.", "*RemovePhoneCall"],
        ["*AddVideoCall In (Type Custom|Name Home)", "#VideoCallTop tide_pier Mira", "Mira: Hello.", "*Scene low_tide", .. Ask, "*RemoveVideoCall"],
        ["*AddTV (Scene low_tide|Char Mira Left)", "Mira: Hello.", .. Ask, "*ChangeTVScene (Scene tide_pier|Char Jonas Right)", "Jonas: Hello.", "*RemoveTV"],
        ["*AddLetter", "Content:", "Hello.", "*RemoveLetter"],
        ["*AddArticle", "Title:", "Hello", "Content:", "Hello.", "*RemoveArticle"],
        ["*StartWriteLetter", "*WriteLetter: Hello.", .. Ask, "*Scene tide_pier", "*WriteLetter: Yes.", "*EndWriteLetter"],
        ["*AddComputerSearch", "Narrator: It hums.", "*PlaySearchView (Content hello)", .. Ask, "*RemoveComputerSearch"],
        ["*StartComponentDisplay", "#DisplayModule (File dictionary)", "#OperationModule (Type TapToContinue)", "*EndComponentDisplay"],
        ["*StartComponentDisplay", "#DisplayModule (File dictionary)", "#OperationModule (Type MultiChoice)", "*StartComponentChoice (Loop A)", "#Choice_book",
            "A. Yes", "B. No", "A", "*Scene low_tide", "B", "*EndComponentChoice", "*EndComponentDisplay"],
    ];

    [Theory]
    [InlineData(0f, false)]
    [InlineData(0.4f, false)]
    [InlineData(10f, true)]
    public void EveryModeFollowsEveryOther(float patience, bool readsByItself)
    {
        using var game = new GameRun();
        game.Reader.Story = "S003";
        game.ReadUntil(() => game.Pages.Count > 0);
        DataEntityManager.Instance.EnableDebugStory(true);
        game.Reader.Patience = patience;
        var director = StoryDirector.Instance;
        foreach (var first in Modes)
        {
            game.Pages.Clear();
            director.RestartChapter();
            director.ScriptInterpreter.RunStory($"*Start\n{string.Join('\n', Modes.SelectMany(second => (string[])[.. first, .. second]))}\nNarrator: Done.\nNarrator: Done.\n*Finish\n");
            director.SetAutoPlaySwitch(readsByItself);
            game.ReadUntil(() => game.World.Faults.Any() || director.ScriptInterpreter.CurLineComp is LineDialogue { RawDialogue: "Done." });
            Assert.Empty(game.World.Faults);
            // Only what asks the reader waits for a hand.
            if (readsByItself)
                Assert.All(game.Pages, static page => Assert.True(page is "A" or "B", page));
        }
    }

    /// <summary>Whatever comes between: they stand where they stood, with the face that they made.</summary>
    [Fact]
    public void PeopleStayOnTheTelevision()
    {
        string[] between =
        [
            "*AddEffect Screen_Ink", "*PlayCG nothing", "*ChangeBody MC Mira\n*ChangeBody MC MC", "*NameInput Alex", "*Scene low_tide",
            "*ChangeAppearance Mira (Outfit home)", "*StartShowAppearance Mira (Outfit home)\nNarrator: How well she looks.\n*EndShowAppearance",
            "*StartLookChoice Mira\n*StartOutfitChoice\n#Choice_look\nA. Yes (File home)\nB. No (File home)\n*EndOutfitChoice\n*EndLookChoice",
            "*StartComponentDisplay\n#DisplayModule (File dictionary)\n#OperationModule (Type TapToContinue)\n*EndComponentDisplay",
            "*StartChoice (File dictionary)\nMira: Well?\n#Choice_file\nA. Yes\nA\n*EndChoice",
            "*StartChoice (Type ChooseItem)\nMira: Well?\n#Choice_item\nA. Yes (ItemFile nothing)\nA\n*EndChoice",
        ];
        using var game = new GameRun();
        game.Reader.Story = "S003";
        game.ReadUntil(() => game.Pages.Count > 0);
        DataEntityManager.Instance.EnableDebugStory(true);
        var seen = new List<string>();
        game.OnPage = _ =>
        {
            if (StoryDirector.Instance.ScriptInterpreter.CurLineComp is LineDialogue { IDName: "Narrator", RawDialogue: "Meanwhile." })
                seen.Add(string.Join(' ', Scenes.FindAll<CharacterBase>().Select(static person => $"{person.CharName} {person.CurEmotion} {person.Alpha} {person.Object.Position} {person.Object.LocalScale}")));
        };
        StoryDirector.Instance.RestartChapter();
        StoryDirector.Instance.ScriptInterpreter.RunStory($"*Start\n*AddTV (Scene low_tide|Char Mira Right)\nMira(angry): No.\nNarrator: Meanwhile.\n{string.Join('\n', between.Select(static lines => lines + "\nNarrator: Meanwhile."))}\n*RemoveTV\nNarrator: Done.\nNarrator: Done.\n*Finish\n");
        game.ReadUntil(static () => StoryDirector.Instance.ScriptInterpreter.CurLineComp is LineDialogue { RawDialogue: "Done." });
        Assert.Equal(between.Length + 1, seen.Count);
        Assert.StartsWith("Mira angry 1 ", seen[0]);
        Assert.All(seen, people => Assert.Equal(seen[0], people));
    }
}
