/*
 * Places the glyphs and pictures of a broken text, then paints them as often as asked. Arrange
 * walks the broken lines and fills the layout's lines, runs, pictures and character starts,
 * growing a run while face, size, colour and effect stay the same. Only then can Animate cut those
 * runs to give the style's effect to certain words. Draw paints a run without effect as one cached
 * blob and one with an effect letter by letter, so only the latter depends on the paint's time.
 * Brush and blob builder are static and shared by the layouts, which ties drawing to one thread.
 */
using SkiaSharp;

namespace Fablet.Engine;

public sealed partial class TextLayout
{
    /// <summary>
    /// Carries the colour from Draw into DrawLetters, which overwrites it for its letters. That
    /// does no harm, as Draw sets it anew before the next run.
    /// </summary>
    private static readonly SKPaint Ink = new() { IsAntialias = true };
    private static readonly SKTextBlobBuilder Blobs = new();

    /// <param name="x">With y, the upper left corner of the text's area.</param>
    public void Draw(SKCanvas canvas, float x, float y, in TextPaint paint)
    {
        if (paint.Color.A * paint.Tint.A <= 0)
            return;
        foreach (var run in runs)
        {
            if (run.Start >= paint.Reveal)
                break;
            var color = run.Color is { } own ? own.Beside(paint.Color) : paint.Color;
            // The paint's own colour already holds its alpha, so only a tag's colour is multiplied
            // by it. At an alpha of 0.5 both come out at 0.5; multiplying the paint's own too
            // would give 0.25.
            Ink.Color = color.WithAlpha(run.Color is null ? color.A : color.A * paint.Color.A) * paint.Tint;
            if (run.Effect is not null)
                DrawLetters(run, canvas, x, y, paint);
            else if (BlobOf(run, paint.Reveal) is { } blob)
                canvas.DrawText(blob, x, y, Ink);
        }
        foreach (var picture in pictures)
            if (picture.Character < paint.Reveal)
            {
                var area = picture.Area;
                area.Offset(x, y);
                picture.Source.Draw(canvas, area, Color.White.WithAlpha(paint.Color.A) * paint.Tint);
            }
    }

    private void Animate(string words, TextEffect effect)
    {
        if (words.Length == 0)
            Animate(0, Text.Length, effect);
        // Empty entries have to go: an empty word would be found at the same index again and
        // again, and the loop below would not end.
        foreach (var word in words.Split('\t', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            var end = 0;
            while (Text.IndexOf(word, end, StringComparison.Ordinal) is var at and >= 0)
            {
                // The search goes on behind the match, so matches don't overlap: "aa" is found
                // once in "aaa". Parts of longer words match too.
                end = at + word.Length;
                Animate(at, end, effect);
            }
        }
    }

    /// <summary>
    /// Gives the effect to the characters from…to, the latter excluded. With a run 0…10 and the
    /// range 3…6, the first pass cuts off 3…10, the second cuts 6…10 from that and sets the effect
    /// on 3…6, and the third skips the rest. A range that spans several runs moves in each of them
    /// separately, as letters are counted per run.
    /// </summary>
    private void Animate(int from, int to, TextEffect effect)
    {
        for (var i = 0; i < runs.Count; i++)
        {
            var run = runs[i];
            if (run.End <= from || run.Start >= to)
                continue;
            if (run.Start < from)
            {
                // The second half comes next.
                runs.Insert(i + 1, run.CutAt(from));
                continue;
            }
            // Cut before the effect is set, because CutAt hands the run's current effect on to the
            // rest.
            if (run.End > to)
                runs.Insert(i + 1, run.CutAt(to));
            run.Effect = effect;
        }
    }

    private void Arrange(List<BrokenLine> broken, TextStyle style, float width, float scale)
    {
        var breaker = new LineBreaker(rich, style, scale, width);
        float x = 0, top = 0;
        foreach (var line in broken)
        {
            // A line wider than the area gets a negative x when centred or right-aligned: 120 in
            // 100 starts at -10 or -20.
            x = style.Align switch
            {
                TextAlign.Center => (width - line.Width) / 2,
                TextAlign.Right => width - line.Width,
                _ => 0,
            };
            var baseline = top + line.Ascent;
            lines.Add(new TextLine(line.Start, line.End, x, top, line.Width, line.Ascent + line.Descent, baseline));
            // Such a line is placed in the order seen, not the order read, so that x only has to
            // move to the right here too.
            if (TextBreaks.HasLettersFromTheRight(Text.AsSpan(line.Start, line.Next - line.Start)))
            {
                foreach (var (from, to) in InReadingPlace(line.Start, line.Next))
                    if (Text[from] == '\n')
                        starts[from] = x;
                    else
                        PlaceParts(from, to, baseline);
                top += line.Ascent + line.Descent;
                continue;
            }
            for (var at = line.Start; at < line.Next;)
            {
                var next = Math.Min(line.Next, TextBreaks.Next(Text, at, out var wordEnd));
                // A word broken across lines can end behind this line. With a word 5…12 and a line
                // up to 9, this places 5…9, and the next call gets 12…9 and does nothing.
                PlaceParts(at, Math.Min(wordEnd, next), baseline);
                PlaceParts(wordEnd, next, baseline);
                if (next < line.Next && Text[next] == '\n')
                    starts[next++] = x;
                at = next;
            }
            top += line.Ascent + line.Descent;
        }
        // Covers the index behind the last character, where the caret can stand, and characters
        // that a line limit left out.
        starts.AsSpan(broken[^1].Next).Fill(x);
        if (style.Effect is { AutoPlay: true } effect)
            Animate(effect.ForWords, effect);

        void PlaceParts(int from, int to, float baseline)
        {
            while (from < to)
            {
                // Enter comes first: format, size, spacing and fonts are read from the breaker
                // afterwards and have to be those at this index.
                var end = Math.Min(to, breaker.Enter(from));
                if (breaker.Format.Picture is { } picture)
                    PlacePicture(InlinePicture.Of(picture), from, baseline);
                else
                    PlaceWord(from, end, baseline);
                from = end;
            }
        }

        void PlacePicture(InlinePicture picture, int at, float baseline)
        {
            var size = breaker.Size;
            // Pictures are centred on half the height of a capital. With a baseline of 100, size
            // 20 and a cap height of 0.7 the middle is 93, so a picture of height 1 reaches from
            // 83 to 103.
            var middle = baseline - breaker.Fonts.CapHeight * size / 2;
            starts[at] = x;
            var (width, height) = (picture.Width * size, picture.Height * size);
            pictures.Add(new Picture(picture, at, SKRect.Create(x, middle - height / 2, width, height)));
            x += width + breaker.Spacing;
        }

        void PlaceWord(int from, int to, float baseline)
        {
            var (size, spacing) = (breaker.Size, breaker.Spacing);
            var word = breaker.Shape(from, to);
            for (var i = from; i < to; i++)
                starts[i] = x + word.StartOf(i - from, size, spacing);
            foreach (var glyph in word.Glyphs)
                // Some fonts have a box for a tab.
                if (!char.IsWhiteSpace(Text[from + glyph.Character]))
                {
                    var run = RunFor(glyph.Face, size, breaker.Format, from + glyph.Character);
                    // Glyphs needn't come in the order of their characters, so both ends of the
                    // run may have to widen.
                    run.Start = Math.Min(run.Start, from + glyph.Character);
                    run.End = Math.Max(run.End, from + glyph.Character + 1);
                    run.Glyphs.Add(new Glyph(glyph.Id, from + glyph.Character,
                        new SKPoint(x + glyph.X * size + glyph.Cluster * spacing, baseline + glyph.Y * size)));
                }
            x += word.StartOf(to - from, size, spacing);
        }
    }

    /// <summary>A line's words and gaps from left to right: those of scripts that run from the right stand the other way round among themselves.</summary>
    private List<(int From, int To)> InReadingPlace(int start, int end)
    {
        var parts = new List<(int From, int To)>();
        for (var at = start; at < end;)
        {
            var next = Math.Min(end, TextBreaks.Next(Text, at, out var wordEnd));
            wordEnd = Math.Min(wordEnd, next);
            if (at < wordEnd)
                parts.Add((at, wordEnd));
            if (wordEnd < next)
                parts.Add((wordEnd, next));
            // The tuple is filled from left to right: for 7 it holds 7 and 8, and next is 8
            // afterwards.
            if (next < end && Text[next] == '\n')
                parts.Add((next, ++next));
            at = next;
        }
        for (var first = 0; first < parts.Count; first++)
        {
            if (!IsFromRight(parts[first]))
                continue;
            // Only a part with letters from the right moves the end on, so gaps behind the last
            // one stay where they are. In "a X Y b", with X and Y from the right, "X Y" becomes "Y
            // X" and the gap before b remains.
            var last = first;
            for (var i = first + 1; i < parts.Count && !IsFromLeft(parts[i]); i++)
                if (IsFromRight(parts[i]))
                    last = i;
            parts.Reverse(first, last - first + 1);
            first = last;
        }
        return parts;

        bool IsFromRight((int From, int To) part) => TextBreaks.HasLettersFromTheRight(Text.AsSpan(part.From, part.To - part.From));

        // Digits are neither from the left nor from the right, so a number between two words from
        // the right is turned round with them.
        bool IsFromLeft((int From, int To) part) => !IsFromRight(part) && Text.AsSpan(part.From, part.To - part.From).ContainsAnyInRange('A', '\u058F');
    }

    private Run RunFor(FontFace face, float size, TextFormat format, int character)
    {
        // Looked up while arranging: defining the name anew later doesn't change this layout. An
        // unknown name gives null, and the letters stand still.
        var effect = format.Effect is null ? null : TextEffect.Find(format.Effect);
        if (runs.Count > 0 && runs[^1] is var last
            && last.Face == face && last.Size == size && last.Color == format.Color && last.Effect == effect)
            return last;
        var run = new Run(face, size, format.Color) { Start = character, Effect = effect };
        runs.Add(run);
        return run;
    }

    private static SKTextBlob? BlobOf(Run run, int reveal)
    {
        // Without this limit, a typewriter that is already past the run would have its blob
        // rebuilt with each further character.
        reveal = Math.Min(reveal, run.End);
        if (run.BlobReveal == reveal)
            return run.Blob;
        // Has to precede the next line, as it resets the remembered reveal. A null result is
        // remembered as well.
        run.Forget();
        run.BlobReveal = reveal;
        var count = 0;
        foreach (var glyph in run.Glyphs)
            if (glyph.Character < reveal)
                count++;
        if (count == 0)
            return null;
        var buffer = Blobs.AllocateRawPositionedRun(run.Face.AtSize(run.Size), count);
        var at = 0;
        foreach (var glyph in run.Glyphs)
            if (glyph.Character < reveal)
            {
                buffer.Glyphs[at] = glyph.Id;
                buffer.Positions[at++] = glyph.Place;
            }
        return run.Blob = Blobs.Build();
    }

    private static void DrawLetters(Run run, SKCanvas canvas, float x, float y, in TextPaint paint)
    {
        var letters = run.Letters ??= MakeLetters(run);
        // Read before the loop, which overwrites the brush; otherwise each letter would build on
        // the colour of the one before.
        Color color = Ink.Color;
        for (var i = 0; i < letters.Length; i++)
        {
            if (run.Glyphs[i].Character >= paint.Reveal)
                continue;
            // Counts the hidden letters too, so that revealing more doesn't shift the timing of
            // those that show.
            var pose = run.Effect!.PoseOf(paint.Time, i, letters.Length);
            Ink.Color = run.Effect.ColorOf(color, paint.Time, i, letters.Length);
            var (blob, center) = letters[i];
            var place = new SKPoint(x + pose.X * run.Size, y + pose.Y * run.Size);
            if (pose is { Width: 1, Height: 1, Angle: 0 })
            {
                canvas.DrawText(blob, place.X, place.Y, Ink);
                continue;
            }
            canvas.Save();
            // The blob already contains the letter's place. Moving the origin to the letter's
            // centre and drawing at minus that centre makes it turn and scale about its own
            // middle.
            canvas.Translate(place.X + center.X, place.Y + center.Y);
            canvas.RotateDegrees(pose.Angle);
            canvas.Scale(pose.Width, pose.Height);
            canvas.DrawText(blob, -center.X, -center.Y, Ink);
            canvas.Restore();
        }
    }

    private static (SKTextBlob, SKPoint)[] MakeLetters(Run run)
    {
        var font = run.Face.AtSize(run.Size);
        var letters = new (SKTextBlob, SKPoint)[run.Glyphs.Count];
        for (var i = 0; i < letters.Length; i++)
        {
            var glyph = run.Glyphs[i];
            Blobs.AddPositionedRun([glyph.Id], font, [glyph.Place]);
            // Half the advance to the right and half a capital's height up from the baseline.
            var middle = new SKPoint(font.MeasureText([glyph.Id]) / 2, -run.Face.CapHeight * run.Size / 2);
            letters[i] = (Blobs.Build()!, glyph.Place + middle);
        }
        return letters;
    }

    private readonly record struct Glyph(ushort Id, int Character, SKPoint Place);

    private readonly record struct Picture(InlinePicture Source, int Character, SKRect Area);

    /// <summary>Neighbours that are drawn at one go, also over several lines.</summary>
    private sealed class Run(FontFace face, float size, TextColor? color)
    {
        public readonly FontFace Face = face;
        public readonly float Size = size;
        public readonly TextColor? Color = color;
        public readonly List<Glyph> Glyphs = [];
        /// <summary>
        /// Indices in the text, End excluded.
        /// </summary>
        public int Start, End;
        public TextEffect? Effect;

        /// <summary>The first characters, as many as the reveal showed last.</summary>
        public SKTextBlob? Blob;
        public int BlobReveal = -1;
        /// <summary>
        /// Made at the first drawing with an effect, with the same indices as Glyphs.
        /// </summary>
        public (SKTextBlob Blob, SKPoint Center)[]? Letters;

        public void Forget()
        {
            Blob?.Dispose();
            Blob = null;
            BlobReveal = -1;
        }

        /// <summary>Keeps the characters before the index and answers a run of the others.</summary>
        public Run CutAt(int index)
        {
            // Only for runs not drawn yet: Blob and Letters aren't touched here and would still
            // show the glyphs that move to the rest.
            var rest = new Run(Face, Size, Color) { Start = index, End = End, Effect = Effect };
            rest.Glyphs.AddRange(Glyphs.Where(glyph => glyph.Character >= index));
            Glyphs.RemoveAll(glyph => glyph.Character >= index);
            End = index;
            return rest;
        }
    }
}
