using System.Text.Json;
using Fablet.Engine;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>Whoever leaves a story now and then has, wears and is called the same in the end as a reader who never left.</summary>
public sealed class PauseTests
{
    private const int Readers = 25, MostPauses = 3;

    private static readonly JsonSerializerOptions Format = new() { IncludeFields = true };

    [Theory, MemberData(nameof(RandomReadersTests.Stories), MemberType = typeof(RandomReadersTests))]
    public void PausesChangeNothing(string story)
    {
        using var world = new GameWorld();
        ReadingScreen.UseContent();
        var display = new SceneObject("display").Add<DressingDisplay>();
        var scripts = RandomReadersTests.ReadChapters(story);
        for (var reader = 0; reader < Readers; reader++)
        {
            var whole = Read(reader, pauses: 0);
            for (var pauses = 1; pauses <= MostPauses; pauses++)
                Assert.Equal(whole, Read(reader, pauses));
        }

        // What is saved at the end of each chapter.
        List<string> Read(int reader, int pauses)
        {
            var (saved, picks, leaves, director) = (new List<string>(), new Random(reader), new Random(reader + pauses), StoryDirector.Instance);
            display.Picks = picks;
            PlayerDataManager.Instance.Init(new PlayerModel());
            director.SwitchChapter(story);
            for (var i = 0; i < scripts.Length; i++)
            {
                director.ChapterIndex = i + 1;
                director.SDM.InitCurStoryChapter(story, i + 1);
                for (var left = 0; left <= pauses; left++)
                {
                    display.Transcript.Clear();
                    display.LeaveAfter = left < pauses ? leaves.Next(1, 150) : int.MaxValue;
                    director.RunChapter(scripts[i]);
                    if (director.IsEnding())
                        break;
                }
                var (chapter, all) = (director.SDM.CurChapter!, PlayerDataManager.Instance.GetStoryDetail(story)!);
                saved.Add(JsonSerializer.Serialize(new { chapter.Attributes, chapter.Options, chapter.CurClosets, all.ChosenClosets, all.StoryItems, all.CustomNames, all.GenderChoices }, Format));
            }
            return saved;
        }
    }

    /// <summary>Characters are dressed as on the screen.</summary>
    private sealed class DressingDisplay : TextStoryDisplay
    {
        public Random Picks
        {
            set => Pick = (_, options) =>
            {
                var picked = value.Next(options.Count);
                if (Interpreter.CurLineComp is LineGroupAppearanceOptions { LGAppearanceChoice: var choice })
                    CharManager.InstantChangeLook(choice, choice.Options.IndexOf(options[picked]));
                return picked;
            };
        }

        public override void Init()
        {
            base.Init();
            CharManager.CharacterStorage.ClearAll();
            CharManager = new CharacterDisplayManager();
        }

        public override void InitLookChoice(LineGroupLookChoice group, Action? onDone)
        {
            CharManager.InitLookChoice(group);
            base.InitLookChoice(group, onDone);
        }

        public override void EndLookChoice(Action? action, bool shouldRestart, string charName)
        {
            CharManager.EndLookChoice(shouldRestart);
            base.EndLookChoice(action, shouldRestart, charName);
        }
    }
}
