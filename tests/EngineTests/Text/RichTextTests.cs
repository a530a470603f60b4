/*
 * Checks how RichText.Parse splits marked text into plain text and formatted spans. Unknown or
 * malformed tags must stay visible, known ones must vanish, and text passed through Escape must
 * come out as it was typed.
 */
using Fablet.Engine;

namespace Fablet.EngineTests.Text;

public sealed class RichTextTests
{
    [Theory]
    [InlineData("<b>Run</b>, <color=#EC3A9E><i>Mira</color></i>!", "Run, Mira!")]
    [InlineData("one<br>two\r\nthree", "one\ntwo\nthree")]
    [InlineData("the page ends</color></i> here", "the page ends here")] // it was cut behind the opening tags
    [InlineData("a < b, <3 <> </> <b", "a < b, <3 <> </> <b")]
    [InlineData("<colour=red>x</colour> <color=rainbow>y <size=big>z", "<colour=red>x</colour> <color=rainbow>y <size=big>z")]
    [InlineData("<<b>x</b>>", "<x>")]
    [InlineData("<sprite name=\"emoji_1\">!<sprite>", "\uFFFC!<sprite>")]
    public void OnlyKnownTagsVanish(string text, string shown) => Assert.Equal(shown, RichText.Parse(text).Text);

    [Fact]
    public void TagsMayOverlapAndEndsGoBackToWhatWasBefore()
    {
        // The first end of a colour goes back from blue to red, the second to no colour. Bold runs
        // on through both until its own end, so "e" is bold without a colour.
        var spans = RichText.Parse("<color=red>a<b>b<color=blue>c</color>d</color>e</b><link=map>f").Spans;
        TextColor.TryParse("red", out var red);
        TextColor.TryParse("blue", out var blue);
        Assert.Equal(
        [
            new TextFormat(Color: red), new TextFormat(true, Color: red), new TextFormat(true, Color: blue),
            new TextFormat(true, Color: red), new TextFormat(true), new TextFormat(Link: "map"),
        ], spans.Select(span => span.Format));
    }

    /// <summary>
    /// The typed text stands between real tags and ordinary letters, so escaping must neither leak
    /// into its surroundings nor be disturbed by them.
    /// </summary>
    [Theory]
    [InlineData("<b>Max</b><br>")]
    [InlineData("<<color=red><sprite name=x>")]
    public void EscapedTextShowsAsWritten(string typed) =>
        Assert.Equal($"Hello {typed}!", RichText.Parse($"<b>Hello</b> {RichText.Escape(typed)}!").Text);
}
