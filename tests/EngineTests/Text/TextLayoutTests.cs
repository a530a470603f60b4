/*
 * Checks TextLayout by its numbers and by its pixels. Some tests read lines, sizes, carets and
 * links from a layout, for cutting with dots, balancing, shrinking and right-to-left words. Others
 * draw the layout with Picture on a white bitmap and either count dark pixels with Ink or compare
 * two pictures with Same, for gradual showing, missing letters and moving effects. Picture shifts
 * the text by Margin, which must be added when a caret's place is turned into a pixel column.
 */
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Text;

public sealed class TextLayoutTests
{
    private const string Long = "The keeper climbs the stairs each night and lights the lamp for ships that never come.";
    private static readonly TextStyle Body = new() { Size = 34, LineHeight = 50 };

    [Theory]
    [InlineData(Long)]
    [InlineData("守灯人每晚都会爬上楼梯为永远不会到来的船只点亮灯火直到黎明")]
    [InlineData("Incomprehensibilitiesandsoonandsoforthwithoutanyendinsight")]
    public void ATextWithoutRoomEndsInDots(string text)
    {
        var cut = TextLayout.Create(text, Body with { MaxLines = 2, Ellipsis = true }, 320);
        Assert.Equal(2, cut.Lines.Count);
        Assert.True(cut.Size.Width <= 320.1f);
        Assert.EndsWith("…", cut.Text);
        // Without its dots the cut text must be an exact beginning of the whole.
        Assert.StartsWith(cut.Text[..^1], text);
        // The last line must use its room: more than 200 of 320, even where one long word has to
        // be cut in the middle.
        Assert.True(cut.Lines[1].Width > 200);

        // Without wrapping, a line break in the text still counts. The short first line stays
        // whole, and the second is cut to the width.
        var single = TextLayout.Create("Short\n" + text, Body with { Wraps = false, Ellipsis = true }, 320);
        Assert.StartsWith("Short\n", single.Text);
        Assert.True(single.Size is { Lines: 2, Width: <= 320.1f });
    }

    [Fact]
    public void ABalancedTextLeavesNoWordAloneAndTakesNoLineMore()
    {
        for (var width = 400f; width < 1400; width += 50)
        {
            var (full, balanced) = (TextLayout.Create(Long, Body, width), TextLayout.Create(Long, Body with { IsBalanced = true }, width));
            Assert.Equal(full.Lines.Count, balanced.Lines.Count);
            // The last line must be longer than half of the widest one, which a single leftover
            // word would not be.
            Assert.True(balanced.Lines[^1].Width > balanced.Size.Width / 2, $"{balanced.Lines[^1].Width} of {balanced.Size.Width} at {width}");
        }
    }

    [Fact]
    public void ATextShrinksOnlyAsFarAsItMust()
    {
        var style = Body with { MinSize = 12 };
        var fitting = TextLayout.Create(Long, style, 400, 130);
        Assert.InRange(fitting.FontSize, 13, 33);
        Assert.True(fitting.Size.Height <= 130.1f);
        // The line height grows with the letters, 50 for a size of 34. One size above the result
        // must already be too high for 130, so the result is no smaller than it needs to be.
        var larger = Body with { Size = fitting.FontSize + 1, LineHeight = 50 * (fitting.FontSize + 1) / 34 };
        Assert.True(TextLayout.Measure(Long, larger, 400).Height > 130);
        // With ample height the size stays at 34. With 20, too little even for the smallest
        // letters, it stops at MinSize and the text runs over.
        Assert.Equal(34, TextLayout.Create(Long, style, 400, 999).FontSize);
        Assert.Equal(12, TextLayout.Create(Long, style, 400, 20).FontSize);
    }

    [Fact]
    public void PointsFindCharactersAndLinks()
    {
        const string text = "Read the <link=terms>terms of use and all the rest</link> first. 你好  ";
        var layout = TextLayout.Create(text, Body with { Align = TextAlign.Center }, 330);
        Assert.True(layout.Lines.Count > 2);
        foreach (var line in layout.Lines)
            for (var at = line.Start; at < line.End; at++)
            {
                // One pixel right of the caret lies inside the character, so the way from index to
                // point and back must give the same index. Indices count the text without tags,
                // which puts the start of the link at 9.
                var caret = layout.CaretAt(at);
                Assert.Equal(at, layout.IndexAt(caret.Left + 1, caret.MidY));
                Assert.Equal(at is >= 9 and < 39 ? "terms" : null, layout.LinkAt(caret.Left + 1, caret.MidY));
            }
        // Spaces at the end push the caret on, as a typing player expects.
        Assert.True(layout.CaretAt(layout.Text.Length).Left > layout.CaretAt(layout.Text.Length - 1).Left);
    }

    /// <summary>Comments come in all scripts: each word has its room, and the first stands on the right.</summary>
    [Theory]
    [InlineData("قرأت الفصل الثاني")]
    [InlineData("קראתי את הפרק.")]
    public void WordsOfScriptsFromTheRightFollowEachOtherToTheLeft(string text)
    {
        var layout = TextLayout.Create(text, Body);
        var words = text.Split(' ');
        // A blank is measured between two letters, as the difference from the letters alone.
        var blank = TextLayout.Measure("a a", Body).Width - 2 * TextLayout.Measure("a", Body).Width;
        Assert.Equal(words.Sum(word => TextLayout.Measure(word, Body).Width) + (words.Length - 1) * blank, layout.Size.Width, 1f);
        // The carets stand at the second letter of the first, second and last word. They must move
        // to the left from word to word.
        var (first, second, last) = (layout.CaretAt(1).Left, layout.CaretAt(text.IndexOf(' ') + 2).Left, layout.CaretAt(text.LastIndexOf(' ') + 2).Left);
        Assert.True(first > second && second > last);
    }

    [Fact]
    public void ATypewriterShowsWhatComesFirst()
    {
        var layout = TextLayout.Create("ab<color=blue>cd</color> !\n<effect=jitter>ef</effect>", Body);
        // One picture is drawn for each number of shown characters, from none to all. Each step
        // must add dark pixels, except where the new character is white space, which must change
        // nothing.
        var inked = Enumerable.Range(0, layout.Text.Length + 1)
            .Select(reveal => Ink(layout, new TextPaint(Color.Black) { Reveal = reveal }))
            .ToArray();
        Assert.Equal(0, inked[0]);
        for (var i = 1; i < inked.Length; i++)
            Assert.True(char.IsWhiteSpace(layout.Text[i - 1]) ? inked[i] == inked[i - 1] : inked[i] > inked[i - 1], $"character {i}");
    }

    /// <summary>
    /// A private character and halves of surrogate pairs have no glyph. They must still leave a
    /// visible mark of more than 20 dark pixels.
    /// </summary>
    [Theory]
    [InlineData("\uE123")] // private, in no font
    [InlineData("\uD83D")]
    [InlineData("\uDC00\uD800")]
    public void WhatNoFontHasShowsABox(string text) => Assert.True(Ink(TextLayout.Create(text, Body, 10), new TextPaint(Color.Black)) > 20);

    [Fact]
    public void FancyLettersOfPlayersNamesFindTheirFont()
    {
        using var letter = Picture(TextLayout.Create("𝗔", Body), new TextPaint(Color.Black));
        using var other = Picture(TextLayout.Create("𝗕", Body), new TextPaint(Color.Black));
        // Two missing letters would show the same box, so a difference proves that at least one
        // has a glyph of its own.
        Assert.False(Same(letter, other, 0, letter.Width), "Both show the box of a missing letter.");
    }

    [Theory]
    [InlineData("")]
    [InlineData("\n")]
    [InlineData("\u200D\uFE0F\u0301\t\0")]
    [InlineData("سلام abc")]
    public void OddTextsDrawWithoutComplaint(string text)
    {
        var layout = TextLayout.Create(text, Body with { Ellipsis = true, MaxLines = 1, LetterSpacing = 2 }, 5);
        Ink(layout, new TextPaint(Color.Black));
        // Even a text without visible characters has a caret as high as a full line.
        Assert.Equal(50, layout.CaretAt(0).Height, 0.01);
    }

    [Fact]
    public void EffectsMoveTheirWordsUntilTheyEnd()
    {
        // The tab separates two words, so "out" and "now" move and "Look" stands still.
        var style = Body with { Effect = new TextEffect(TextEffectKind.Waves) { ForWords = "out\tnow" } };
        var layout = TextLayout.Create("Look out now", style);
        using var still = Picture(TextLayout.Create("Look out now", Body), new TextPaint(Color.Black));
        using var moving = Picture(layout, new TextPaint(Color.Black) { Time = 0.5f });
        using var over = Picture(layout, new TextPaint(Color.Black) { Time = 1 });
        // Index 5 is the "o" of "out". Left of this column nothing may change, right of it
        // something must, and at time 1 all of it must be back at rest.
        var start = (int)layout.CaretAt(5).Left + Margin - 1;
        Assert.True(Same(still, moving, 0, start));
        Assert.False(Same(still, moving, start, still.Width));
        Assert.True(Same(still, over, 0, still.Width));
        Assert.True(layout.IsMoving(0.5f) && !layout.IsMoving(1));
    }

    [Theory]
    [InlineData(TextEffectMix.Add, "#000000")]
    [InlineData(TextEffectMix.Multiply, "#FFFF00")]
    public void EffectsColourTheirLettersWhileTheyMove(TextEffectMix mix, string own)
    {
        // Halfway from black to red is (128, 0, 0). Added to black it stays so, and multiplied
        // with yellow, whose red is full and blue is zero, it gives the same colour. One expected
        // pixel therefore serves both ways of mixing.
        var effect = new TextEffect(TextEffectKind.Waves) { Gradient = [Color.Black, Color.Parse("#FF0000")], Mix = mix, CharacterDurationRatio = 1 };
        var layout = TextLayout.Create("M", Body with { Effect = effect });
        Assert.True(IsHalfRed(0.5f) && !IsHalfRed(1));

        bool IsHalfRed(float time)
        {
            using var picture = Picture(layout, new TextPaint(Color.Parse(own)) { Time = time });
            return picture.Pixels.Contains(new SKColor(128, 0, 0));
        }
    }

    private const int Margin = 20;

    /// <summary>
    /// The caller owns the bitmap and must dispose it. What lies outside 300 by 300 pixels is lost.
    /// </summary>
    private static SKBitmap Picture(TextLayout layout, TextPaint paint)
    {
        var picture = new SKBitmap(300, 300);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.White);
        layout.Draw(canvas, Margin, Margin, paint);
        return picture;
    }

    private static int Ink(TextLayout layout, TextPaint paint)
    {
        using var picture = Picture(layout, paint);
        return picture.Pixels.Count(static pixel => pixel.Red < 128);
    }

    /// <summary>
    /// The column "to" is not compared itself. Differences of up to 60 in the red channel are let
    /// through, so slight changes at the edges of letters do not count.
    /// </summary>
    private static bool Same(SKBitmap one, SKBitmap other, int from, int to)
    {
        for (var x = from; x < to; x++)
            for (var y = 0; y < one.Height; y++)
                if (Math.Abs(one.GetPixel(x, y).Red - other.GetPixel(x, y).Red) > 60)
                    return false;
        return true;
    }
}
