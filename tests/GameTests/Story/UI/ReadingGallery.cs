using System.Numerics;
using Fablet.Engine;

namespace Fablet.GameTests;

/// <summary>
/// Every state of the reading screen, with the longest texts that writers may come up with. The pictures lie next to the tests in
/// "reading": look at them after a change.
/// </summary>
public sealed class ReadingGallery
{
    private const string Bright = "*Scene (Time 0|Position Middle) keeper_kitchen", Dark = "*Scene (Time 0) lantern_room_dark";
    private const string Sentence = "Every harbour has one night it would rather forget, and ours comes back each year, whatever the keeper writes in his book. ";

    private static readonly string[] LongChoice =
    [
        "*SetAttribute Trust 0 #trust", "*StartChoice", "Theo: " + Sentence + "So ask me now, or drink your tea.", "#Choice_way",
        "A. Ask what happened that night, and why nobody on the island will say a word about it",
        "B. Say nothing. Drink the tea and wash the cups (Cost Diamond 1200|LockWhen Trust == 0|Tip No)",
        "C. Carry his lantern up the tower and light the lamp yourself (Cost Diamond 1200)",
        "A", "Anna: A", "B", "Anna: B", "C", "Anna: C", "*EndChoice",
    ];

    public static TheoryData<string, string[], float> States => new()
    {
        { "speaker", [Bright, $"Theo[Theophilus Montgomery Featherstone]: {Sentence}{Sentence}"], 8 },
        { "thought", [Dark, $"MC{{DisplayMode Invisible}}|Think: {Sentence}{Sentence}"], 8 },
        { "narrator", [Dark, $"Narrator: {Sentence}{Sentence}"], 8 },
        { "shout", [Bright, $"Anna|Shout: {Sentence}"], 8 },
        { "tutorial", [Dark, $"Tutorial[Good to know]: {Sentence}"], 8 },
        { "choice on bright", [Bright, .. LongChoice], 8 },
        { "choice on dark", [Dark, .. LongChoice], 8 },
        { "title", [Dark, "*AddSearchText (Type TitleMessage|Content Three years later, on the other side of the sea)"], 1 },
        { "notice", [Bright, $"*AddPopup (Content {Sentence})", "Anna: Right."], 3 },
        { "achievement", [Dark, $"*AddPopup (Title A friend for life|Type Achievement|Content {Sentence})", "Anna: Right."], 3 },
        { "attributes", [Bright, "*AddAttribute Determination 250 (ShowIcon heart|ShowValue|ShowLeft) #a", "*SubAttribute Trust 1 (ShowIcon star|ShowValue) #b", "Anna: Right."], 1.5f },
        { "tap hint", [Dark, "Narrator: Well."], 13 },
        { "reading by itself", [Bright, "*AutoPlay On", "Theo: " + Sentence, "*AutoPlay Off"], 2 },
    };

    [Theory]
    [MemberData(nameof(States))]
    public void TextsShowWhole(string name, string[] lines, float seconds)
    {
        foreach (var (width, height) in ((int, int)[])[(720, 1280), (1080, 2400)])
        {
            using var screen = new ReadingScreen(width, height);
            screen.Read(lines);
            screen.Run(seconds);
            screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "reading", $"{name} {width}.png"));
            Assert.Empty(screen.World.Faults);
            Assert.All(screen.Labels, AssertWhole);
        }
    }

    private static void AssertWhole(Label label)
    {
        var (text, area) = (label.Layout, label.Box.Area);
        Assert.False(text.Size.Height > area.Height + 1 || text.Size.Width > area.Width + 1, $"\"{text.Text}\" is larger than its place.");
        Assert.False(text.Text.EndsWith('…'), $"\"{text.Text}\" is cut off.");
        var (left, right) = (area.X + text.Lines.Min(static line => line.X), area.X + text.Lines.Max(static line => line.X + line.Width));
        Assert.True(label.Box.ToScreen(new Vector2(left, 0)).X >= 0 && label.Box.ToScreen(new Vector2(right, 0)).X <= Screen.Width, $"\"{text.Text}\" leaves the screen.");
    }
}
