/*
 * Measures the engine's own share of the work in two ways. Updates compares 10,000 components with
 * empty updates, stepped by the host, with a direct loop over the same objects. ReadingPage sets
 * up a typical page once as a scene and once as plain Skia calls: StillFrame and StillFrameBytes
 * step the scene unchanged, and MovingFrames lets Engine and Hand draw the same swaying picture in
 * turn. Both drawings share their textures and the frame counter, so a change to the scene has to
 * be made in Hand too.
 */
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.Bench;

/// <summary>What the engine adds to the work itself: to plain method calls, to a page on which nothing moves, to drawing by hand.</summary>
public sealed class EngineSubject : ISubject
{
    private const int Components = 10_000;
    private const int Rounds = 301;

    public string Name => "engine";

    public IEnumerable<Figure> Measure()
    {
        var (plain, updates) = Updates();
        yield return new($"{Components} empty updates, above a plain loop of {plain:0.000} ms", updates - plain, 1);

        using var page = new ReadingPage();
        yield return new("a frame of a page on which nothing moves", page.StillFrame(), 0.3);
        // The limit is 0 bytes, so a still frame may allocate nothing at all on this thread.
        yield return new("memory that such a frame takes", page.StillFrameBytes(), 0, "bytes");

        var (engine, hand) = page.MovingFrames();
        yield return new($"a moving reading page of {engine:0.00} ms, to the same by hand", engine / hand, 1.3, "times");
    }

    /// <summary>
    /// Gives the time of the direct loop and of a host step over the same objects. The first step
    /// is not timed, so whatever new components cost once stays out.
    /// </summary>
    private static (double Plain, double Engine) Updates()
    {
        using var host = new HeadlessHost();
        var idlers = new Idler[Components];
        for (var i = 0; i < Components; i++)
            idlers[i] = new SceneObject("idler").Add<Idler>();
        host.Step();
        // The runtime compiles hot loops anew in the background.
        Repeat(Rounds, () => host.Step(), () => Loop(idlers));
        // Gives that background compiling time to finish before the timed rounds begin.
        Thread.Sleep(200);
        return (Figure.Time(() => Loop(idlers), Rounds), Figure.Time(() => host.Step(), Rounds));

        static void Loop(Idler[] all)
        {
            foreach (var idler in all)
                idler.Update();
        }
    }

    private static void Repeat(int times, params Action[] actions)
    {
        for (var i = 0; i < times; i++)
            foreach (var action in actions)
                action();
    }

    private sealed class Idler : Component
    {
        /// <summary>
        /// Opens the protected method to the plain loop, so that both sides end in the same empty
        /// OnUpdate.
        /// </summary>
        public void Update() => OnUpdate();

        protected override void OnUpdate() { }
    }

    /// <summary>A background, three figures of five parts that sway, the dialogue box and 200 characters in it.</summary>
    private sealed class ReadingPage : IDisposable
    {
        private const int Figures = 3, Parts = 5, Width = 1080, Height = 1920;
        private const string Text = "The lamps along the quay had been lit an hour early, and nobody would say who had asked for it. "
            + "She counted them twice on her way to the gate, and both times there was one more than the night before.";
        private readonly HeadlessHost host = new(Width, Height);
        private readonly SKSurface byHand = SKSurface.Create(new SKImageInfo(Width, Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        private readonly Texture background = Picture(1680, 2048, SKColors.DarkSlateBlue);
        private readonly Texture[] parts = [Picture(500, 1400, SKColors.Plum), Picture(300, 330, SKColors.Bisque), Picture(340, 300, SKColors.Sienna),
            Picture(420, 700, SKColors.Teal), Picture(180, 90, SKColors.Maroon)];
        private readonly SceneObject[] figures = new SceneObject[Figures];
        private readonly SKPaint paint = new() { IsAntialias = true };
        /// <summary>
        /// Size 42 and the width of 888 used for breaking lines below are those of the label, so
        /// that both texts are alike.
        /// </summary>
        private readonly SKFont font = new(SKTypeface.FromFamilyName("Noto Sans"), 42) { Subpixel = true };
        private readonly List<SKTextBlob> lines = [];
        /// <summary>
        /// Advanced by Engine and just read by Hand, which therefore draws the positions of the
        /// engine's latest frame.
        /// </summary>
        private int frame;

        public ReadingPage()
        {
            host.ShowFrames();
            new SceneObject("camera").Add<Camera>();
            Sprite(background, new SceneObject("background"), Vector2.Zero);
            for (var i = 0; i < Figures; i++)
            {
                figures[i] = new SceneObject("figure");
                figures[i].Add<SortingGroup>();
                // Places are in pixels, but sprites take units of 100 pixels, hence the division.
                // The canvas below takes pixels as they are.
                for (var part = 0; part < Parts; part++)
                    Sprite(parts[part], new SceneObject("part", figures[i]), PartPlace(part) / 100);
            }

            var canvas = new SceneObject("canvas").Add<Canvas>();
            var box = new SceneObject("box", canvas.Object).Add<Image>();
            box.Color = Color.Parse("#FFFAF0");
            box.Radius = 44;
            box.Box.Size = new Vector2(1000, 400);
            box.Object.LocalPosition = new Vector3(0, -620, 0);
            var label = new SceneObject("text", box.Object).Add<Label>();
            label.Text = Text;
            label.Size = 42;
            label.Color = Color.Parse("#2A2438");
            label.Box.Size = new Vector2(888, 320);
            // Breaks the text for the drawing by hand. BreakText tells how many characters fit; if
            // some are left over, the line ends after the last space up to that point. For "ab cd"
            // with four fitting, the space is at 2, so the line is "ab " and the rest "cd". Text
            // needs a space within each line's width, since a length of 0 would keep the loop from
            // ending.
            for (var rest = Text; rest.Length > 0;)
            {
                var length = font.BreakText(rest, 888);
                length = length == rest.Length ? length : rest.LastIndexOf(' ', length) + 1;
                lines.Add(SKTextBlob.Create(rest[..length], font)!);
                rest = rest[length..];
            }
        }

        /// <summary>
        /// The hundred frames up front let the page settle, and the byte count that Measure takes
        /// next profits from them too.
        /// </summary>
        public double StillFrame()
        {
            Repeat(100, () => host.Step());
            return Figure.Time(() => host.Step(), Rounds);
        }

        public double StillFrameBytes()
        {
            const int frames = 100;
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < frames; i++)
                host.Step();
            return (GC.GetAllocatedBytesForCurrentThread() - before) / (double)frames;
        }

        public (double Engine, double Hand) MovingFrames()
        {
            Repeat(10, Engine, Hand);
            // They take turns, so that a busy moment of the machine slows both.
            var times = Enumerable.Range(0, 61).Select(_ => (Engine: Figure.Time(Engine), Hand: Figure.Time(Hand))).ToList();
            // Of 61 sorted times, the one at index 30 is the median. Within each pair Engine runs
            // first and moves the frame on, and Hand follows with the same frame.
            return (times.Select(time => time.Engine).Order().ElementAt(30), times.Select(time => time.Hand).Order().ElementAt(30));
        }

        public void Dispose()
        {
            host.Dispose();
            byHand.Dispose();
        }

        /// <summary>
        /// In pixels from the middle of the page, with y pointing up. The figures stand at -320, 0
        /// and 320 and sway by up to 20 to each side, each a little out of step with the others. A
        /// full sway takes about 63 frames.
        /// </summary>
        private static Vector2 FigurePlace(int figure, int frame) => new(-320 + 320 * figure + 20 * MathF.Sin(frame * 0.1f + figure), -200);

        private static Vector2 PartPlace(int part) => part switch { 1 => new(0, 500), 2 => new(0, 620), 3 => new(0, 60), 4 => new(0, 450), _ => default };

        private void Engine()
        {
            frame++;
            for (var i = 0; i < Figures; i++)
                figures[i].LocalPosition = new Vector3(FigurePlace(i, frame) / 100, 0);
            host.Step();
        }

        /// <summary>
        /// Draws from back to front, as nothing else settles the order here. The numbers follow
        /// from the scene: the box, 1000 by 400 and 620 below the middle, has its left edge at 540
        /// - 500 = 40 and its top at 960 + 620 - 200 = 1380. The text, 888 wide, begins at 540 -
        /// 444 = 96.
        /// </summary>
        private void Hand()
        {
            var canvas = byHand.Canvas;
            canvas.Clear(SKColors.Black);
            Draw(background, Vector2.Zero);
            for (var i = 0; i < Figures; i++)
                for (var part = 0; part < Parts; part++)
                    Draw(parts[part], FigurePlace(i, frame) + PartPlace(part));
            paint.Color = SKColor.Parse("#FFFAF0");
            canvas.DrawRoundRect(SKRect.Create(40, 1380, 1000, 400), 44, 44, paint);
            paint.Color = SKColor.Parse("#2A2438");
            for (var i = 0; i < lines.Count; i++)
                canvas.DrawText(lines[i], 96, 1470 + 61 * i, paint);

            // Turns a middle with y up into a top left corner with y down, hence the minus. The
            // background, 1680 by 2048, comes to -300 and -64 and so covers the page.
            void Draw(Texture picture, Vector2 middle)
            {
                paint.Color = SKColors.White;
                var (left, top) = (Width / 2f + middle.X - picture.Width / 2f, Height / 2f - middle.Y - picture.Height / 2f);
                canvas.DrawImage(picture.Image, SKRect.Create(left, top, picture.Width, picture.Height), new SKSamplingOptions(SKFilterMode.Linear), paint);
            }
        }

        private static void Sprite(Texture texture, SceneObject at, Vector2 place)
        {
            at.LocalPosition = new Vector3(place, 0);
            at.Add<SpriteRenderer>().Sprite = new Sprite(texture);
        }

        /// <summary>An oval with soft edges, as the parts of figures are.</summary>
        private static Texture Picture(int width, int height, SKColor color)
        {
            using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
            using var paint = new SKPaint { Color = color, IsAntialias = true };
            // The background is wider than the page and is filled to its edges. The parts, at most
            // 500 wide, become ovals.
            if (width > Width)
                surface.Canvas.Clear(color);
            else
                surface.Canvas.DrawOval(width / 2f, height / 2f, width / 2f, height / 2f, paint);
            return new Texture(surface.Snapshot());
        }
    }
}
