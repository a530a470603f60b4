using Quorvel.Tutorial;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>What a chapter has set stays when it begins anew. A script that asks before it sets would remember the answers of an earlier reading.</summary>
public sealed class SecondReadingTests : IDisposable
{
    private const int Readers = 10;

    private readonly Chapter chapter = new();

    public void Dispose() => chapter.Dispose();

    [Theory, MemberData(nameof(RandomReadersTests.Stories), MemberType = typeof(RandomReadersTests))]
    public void WhoBeginsAnewReadsWhatANewReaderWould(string story)
    {
        ReadingScreen.UseContent();
        var (scripts, player, random) = (RandomReadersTests.ReadChapters(story), PlayerDataManager.Instance, new Random(1));
        for (var reader = 0; reader < Readers; reader++)
        {
            var (answers, earlierAnswers) = (random.Next(), random.Next());
            var expected = ReadAll(answers);
            ReadAll(earlierAnswers);
            player.RestartStory(story);
            for (var i = 0; i < scripts.Length; i++)
            {
                // Some begin each chapter anew, in its middle or behind its end.
                if (reader % 3 > 0)
                {
                    string[] worn = [.. chapter.Display.Worn];
                    Read(i, earlierAnswers, leaveAfter: reader % 3 == 1 ? 60 : int.MaxValue);
                    player.PostRestartChapter(story, i + 1, isSave: false);
                    chapter.Display.Worn.IntersectWith(worn);
                }
                Assert.Equal(expected[i], Read(i, answers));
            }
        }

        string[][] ReadAll(int answers)
        {
            player.Init(new PlayerModel());
            // These come only once.
            Array.ForEach(Enum.GetValues<TutorialID>(), player.SetTutorial);
            StoryDirector.Instance.SwitchChapter(story);
            return [.. scripts.Select((_, i) => Read(i, answers))];
        }

        // The texts on the way, and what the story knows behind them.
        string[] Read(int i, int answers, int leaveAfter = int.MaxValue)
        {
            var (answer, display) = (new Random(answers), chapter.Display);
            display.Pick = (_, options) => answer.Next(options.Count);
            display.Transcript.Clear();
            display.LeaveAfter = leaveAfter;
            // Everybody begins at home, where the coats hang on their hooks.
            if (i == 0)
                display.Worn.Clear();
            display.Worn.Add("home");
            StoryDirector.Instance.ChapterIndex = i + 1;
            chapter.Progress.InitCurStoryChapter(story, i + 1);
            StoryDirector.Instance.RunChapter(scripts[i]);
            return [.. display.Transcript, .. chapter.Progress.GetStoryAttributes().Values.Select(static value => $"{value.Key}: {value}").Order()];
        }
    }
}
