namespace Fablet.GameTests;

/// <summary>What a script says must survive writing it back, in both forms.</summary>
public sealed class WriteBackTests : IDisposable
{
    private readonly GameWorld world = new();

    public WriteBackTests() => StoryDirector.Instance.SDM.InitCurStoryChapter("D001", 1);

    public void Dispose() => world.Dispose();

    [Fact]
    public void AChapterWithEveryStatementIsWrittenBackAndReadAgain()
    {
        var source = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Story/Script/Chapters/every_statement.fablet"));
        var (outline, classes) = Compile(source);
        Assert.Equal(typeof(Line).Assembly.GetTypes()
            .Where(type => type.IsSubclassOf(typeof(Line)) && !type.IsAbstract && type != typeof(LineEmpty))
            .Select(type => type.Name).Order(), classes.Order());

        var written = ChapterWriter.WriteLong(source);
        Assert.Equal(outline, Compile(written).Outline);
        Assert.Equal(written, ChapterWriter.WriteLong(written));

        var (minified, texts) = ChapterWriter.Minify(source);
        Assert.Equal(outline, Compile(minified).Outline);
        Assert.Equal(texts.Count, texts.Select(text => text.Key_ID).Distinct().Count());
        Assert.All(texts, text => Assert.Contains(text.Key_ID, minified));
        Assert.DoesNotContain("Thunder rolls", minified);
        Assert.Empty(world.Faults);
    }

    /// <summary>The names of attributes may begin like parameters.</summary>
    [Fact]
    public void ConditionsAreTheSameInTheShortForm()
    {
        var (minified, _) = ChapterWriter.Minify("*StartCondition\n#Condition\nA. (Charm > 3 AND Costume == red)\nA\n*EndCondition\n");
        Assert.Contains("(Charm > 3 AND Costume == red)", minified);
        Assert.Empty(world.Faults);
    }

    [Theory]
    // What is usual is not written; what is meant is written in one way.
    [InlineData("MC{Position Left}[MC](default)|Talk: Hi", "MC: Hi")]
    [InlineData("Anna{Position Middle}[The  old   one]|Talk_Top: Hi", "Anna{Position Middle}[The old one]|Talk_Top: Hi")]
    [InlineData("*StartChoices", "*StartChoice")]
    [InlineData("*ElseIf (HasItem Key AND Gender Old Tom==F)", "*Elseif (HasItem Key AND Gender OldTom == F)")]
    [InlineData("*Scene (ModelZoom LowHalf SceneOnly|Time 0) room", "*Scene (ModelZoom LowHalf SceneOnly|Time 0) room")]
    [InlineData("*CameraZoom 1.5 (1.2, 0.5)", "*CameraZoom 1.5")]
    [InlineData("*PlayMusic calm 0", "*PlayMusic calm 0")]
    [InlineData("*AddTV (Char Lefty Middle|Char Anna Left)", "*AddTV (Char Lefty Middle|Char Anna Left)")]
    [InlineData("*WriteLetter: Dear Tom<#>", "*WriteLetter: Dear Tom<#>")]
    [InlineData("// a note   for writers", "// a note   for writers")]
    [InlineData("/*\nsome old text\n*/", "/*\nsome old text\n*/")]
    [InlineData("*AddComment MC (DisplayName The old one): Hi <#,>", "*AddComment MC (DisplayName The old one): Hi <#,>")]
    public void StatementsAreWrittenInOneWay(string statement, string written) =>
        Assert.Equal(written + "\n", ChapterWriter.WriteLong(statement + "\n"));

    private static (string Outline, HashSet<string> Classes) Compile(string script)
    {
        var outline = new System.Text.StringBuilder();
        var classes = new HashSet<string>();
        void Note(Line line) => classes.Add(line.GetType().Name);
        ANTLRManager.OnLineParsedEvent += Note;
        Add(ANTLRManager.GetParsedRoot(script), 0);
        ANTLRManager.OnLineParsedEvent -= Note;
        return (outline.ToString(), classes);

        void Add(LineComponent node, int depth)
        {
            outline.Append(' ', depth).AppendLine(node.GetType().Name);
            if (node is LineGroup group)
                group.LineChildren.ForEach(child => Add(child, depth + 1));
        }
    }
}
