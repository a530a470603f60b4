namespace Fablet.GameTests;

/// <summary>What single statements mean.</summary>
public class LineTests
{
    [Fact]
    public void AttributesAndItemsAddUpOnceHoweverOftenTheChapterIsRead()
    {
        const string script = """
            *Start
            *SetAttribute Wit 7 #wit
            *SetAttribute Mood calm #mood
            *AddAttribute Courage 3 #courage_1
            *AddAttribute Courage #courage_2
            *SubAttribute Courage 2 #courage_3
            *AddAttribute Courage much #courage_4
            *AddAttribute Luck 7 #luck
            *FoldAttributes MaxKey [Courage,Wit,Luck] Nature
            *FoldAttributes MinVal [Courage,Wit,Shame] Worst
            *GainItem key
            *GainItem lamp
            *Finish
            """;
        using var chapter = new Chapter();
        chapter.Read(script);
        chapter.Progress.RestartChapter("D001", 1, isSave: false);
        chapter.Read(script);

        Assert.Equal("Courage 2, Luck 7, Mood calm, Nature Wit, Wit 7, Worst 0, key 1, lamp 1",
            string.Join(", ", chapter.Progress.GetStoryAttributes().Keys.Order(StringComparer.Ordinal).Select(name =>
                chapter.Progress.TryGetAttributeValue(name, out var value) ? $"{name} {value}" : name)));
        // Both readings tell the writer of the value that is no number.
        Assert.Equal(2, chapter.World.Faults.Count());
    }

    [Fact]
    public void AnOptionReadsItsPriceLookAndConditions()
    {
        using var chapter = new Chapter();
        var option = Read<LineOption>(
            "B. Take the hat! (Cost Diamond 25 FreeWhen Courage >= 3 AND HasItem Key|Accessory Hat red Ear|Type CrossAll)\n");

        Assert.Equal(("B", "Take the hat!"), (option.ChoiceLetter, option.GetDisplayText()));
        Assert.Equal(("Diamond", 25), (option.CostType, option.CostAmount));
        Assert.Equal("Courage >= 3 AND HasItem Key", option.FreeWhen);
        Assert.Equal(["hat_red"], option.Accessory);
        Assert.True(option.NeedGenderChoose());
    }

    [Theory]
    [InlineData("Rain", StoryEffectType.Scene, "Rain", "")]
    [InlineData("Scene_Fog", StoryEffectType.Scene, "Scene_Fog", "")]
    [InlineData("Screen_Flash", StoryEffectType.Screen, "Screen_Flash", "")]
    [InlineData("FrontChar-Screen_Rain", StoryEffectType.FrontCharScreen, "Screen_Rain", "")]
    [InlineData("Mary_Front_Glow", StoryEffectType.Character, "Mary_Front_Glow", "Mary")]
    public void TheNameOfAnEffectTellsWhereItPlays(string name, StoryEffectType type, string asset, string character)
    {
        using var chapter = new Chapter();
        var line = Read<LineEffect>($"*AddEffect {name}\n");
        Assert.Equal((type, asset, character), (line.EffectType, line.FixedEffectName, line.CharacterName));
    }

    /// <summary>Testers choose by their texts where to go on.</summary>
    [Fact]
    public void EachRouteOfALookBelongsToItsOption()
    {
        using var chapter = new Chapter();
        var root = ANTLRManager.GetParsedRoot("*StartHairChoice\n#hair\nA. Short\nB. Long\nA\nAnna: Oh!\nB\nAnna: Ah!\n*EndHairChoice\n");
        var look = Assert.IsType<LineGroupAppearanceChoice>(Assert.Single(root.LineChildren));
        Assert.Equal(look.Options, look.Routes.Select(static route => route.Option));
    }

    [Fact]
    public void AChoiceCanBeAnsweredWithoutItsView()
    {
        const string script = """
            *Start
            *StartChoice
            #way
            A. Stay.
            B. Go.
            A
            Narrator: You stay.
            B
            Narrator: You go.
            *EndChoice
            *Finish
            """;
        using var chapter = new Chapter();
        chapter.Read(script, leaveAfter: 0);
        chapter.Display.LeaveAfter = int.MaxValue;
        var step = Assert.IsType<LineGroupChoiceOptions>(StoryDirector.Instance.ScriptInterpreter.CurLineComp);
        step.OnOptionButtonClickEvent(new OptionButtonClickEvent { OptionIndex = 1 });
        Assert.Equal("Narrator: You go.", chapter.Display.Transcript[0]);
    }

    /// <summary>To a reader who is back.</summary>
    [Theory]
    [InlineData("*RemoveEffect Scene_Rain\n")]
    [InlineData("*RemovePopup\n")]
    public void WhatTakesSomethingAwayShowsNothing(string statement)
    {
        using var chapter = new Chapter();
        Read<Line>(statement).PrepareResource();
        Assert.Empty(chapter.Display.Transcript);
    }

    private static T Read<T>(string statement) where T : Line
    {
        T? read = null;
        void Keep(Line line) => read = line as T;
        ANTLRManager.OnLineParsedEvent += Keep;
        ANTLRManager.GetParsedRoot(statement);
        ANTLRManager.OnLineParsedEvent -= Keep;
        return read!;
    }
}
