/*
 * Draws sample texts below each other, on light paper at the left and on a dark ground at the
 * right, and saves the picture as texts.png in the folder of the test program. The test then looks
 * for stray ink in the light half: the rows between the samples and a column near each edge must
 * show bare paper. How the letters look is left to the eye.
 */
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Text;

/// <summary>Texts in the languages of the game and with every tag. The picture lies next to the tests: look at it after a change.</summary>
public sealed class TextGallery
{
    private const int Column = 760, Gap = 40;
    private static readonly Color Paper = Color.Parse("#FBF4E6"), Ink = Color.Parse("#2A2438"), Night = Color.Parse("#1B1A33");
    private static readonly TextStyle Story = new() { Font = FontBook.Serif, Size = 42, LineHeight = 62 };

    private static readonly (string Text, TextStyle Style)[] Samples =
    [
        ("The lantern flickered. “You came,” she said—barely a whisper—and <color=red>closed the door</color>.", Story),
        ("« Vraiment ? » dit-elle. « Tu n’es jamais revenu ! » L’été s’achevait déjà : il fallait choisir.", Story),
        ("„Schön, dass du da bist“, sagte er. Donaudampfschifffahrtsgesellschaftskapitän Übel nickte.", Story),
        ("— Ты вернулся? — спросила она шёпотом. Фонарь мигнул, и <color=purple>тень</color> исчезла.", Story),
        ("“你终于来了。”她轻声说，灯火在风里摇晃……“别回头，<color=blue>米拉</color>！”他说——<i>永远</i><b>不要</b>回头。", Story),
        ("<b>Bold</b>, <i>slanted</i>, <b><i>both</i></b>, <size=28>small</size>, <size=60>large</size>, <color=orange>orange</color>, "
            + "<color=green>green</color>, <sprite name=none>, <link=map><color=blue>a link</color></link>", Story),
        ("<effect=attention>Look out for the stairs</effect>, they are <effect=jitter>shaking</effect>!", Story),
        ("Cut <colour=red>tags</colour> and <b what players type: " + RichText.Escape("<b>Max</b>"), Story),
        ("The keeper climbs the stairs each night and lights the lamp for ships that never come.", Story with { MaxLines = 1, Ellipsis = true }),
        ("قرأت الفصل الثاني في الظلام. — We 👨‍👩‍👧‍👦 all read it 🦊 — קראתי את הפרק.", Story),
        ("SPACED LETTERS, OFFICE HOURS", new TextStyle { Bold = true, LetterSpacing = 6, Align = TextAlign.Center }),
        ("This one is a little smaller, so that it fits", Story with { Wraps = false, MinSize = 20, Align = TextAlign.Right }),
    ];

    [Fact]
    public void TextsStayInTheirPlace()
    {
        using var picture = new SKBitmap(2 * (Column + Gap), 2200);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(Paper);
        // The right half begins at 800, the width of one column and one gap.
        canvas.DrawRect(Column + Gap, 0, Column + Gap, picture.Height, new SKPaint { Color = Night });
        var free = new List<int>();
        var y = Gap;
        foreach (var (text, style) in Samples)
        {
            var layout = TextLayout.Create(text, style, Column);
            // The left text has room from 20 to 780, and the right one from 820 to 1580. Both are
            // drawn at the same time value, so effects stand at the same point in both halves.
            layout.Draw(canvas, Gap / 2, y, new TextPaint(Ink) { Time = 0.6f });
            layout.Draw(canvas, Column + 1.5f * Gap, y, new TextPaint(Paper) { Time = 0.6f });
            y += (int)layout.Size.Height + Gap;
            // This row is the middle of the gap below the sample, 20 pixels under its measured
            // height.
            free.Add(y - Gap / 2);
        }
        // The picture is written before the assertions, so that it can be looked at when they
        // fail.
        using (var file = File.Create(Path.Combine(AppContext.BaseDirectory, "texts.png")))
            picture.Encode(file, SKEncodedImageFormat.Png, 100);

        Assert.All(free, row => Assert.All(Enumerable.Range(0, Column + Gap), x => Assert.Equal((SKColor)Paper, picture.GetPixel(x, row))));
        // The columns 8 and 792 lie outside the room of the left text, so ink there has run over
        // its side.
        foreach (var column in new[] { 8, Column + Gap - 8 })
            Assert.All(Enumerable.Range(0, picture.Height), row => Assert.Equal((SKColor)Paper, picture.GetPixel(column, row)));
    }
}
