/*
 * Builds the title picture from code alone: triangle meshes with coloured corners, plain boxes and
 * two labels. Build is the way in and creates the pieces from back to front, sky first and lamp
 * last; none of them gets a depth or a sorting order of its own. The soft shapes go through Rings,
 * the landscape through Hill and the sky through Bands, and all of these end in Add, which hangs a
 * mesh on a new object. Nothing is kept afterwards, so each call of Build makes a whole new set of
 * objects.
 */
using System.Numerics;
using Fablet.Engine;

namespace Fablet.Desktop;

/// <summary>A lamp at the edge of a dusky valley, with the game's name in the sky.</summary>
internal static class TitleScene
{
    /// <summary>
    /// Width and Bottom bound the sky and the hills. Top is also the camera's size, so a change
    /// moves both the view and the upper edge of the sky.
    /// </summary>
    private const float Width = 24, Top = 9.6f, Bottom = -9.6f;
    private static readonly Color Night = Color.Parse("#1B1A33"), Dusk = Color.Parse("#2C2A4F"), Twilight = Color.Parse("#403D6B");
    private static readonly Color Plum = Color.Parse("#5B3F77"), Coral = Color.Parse("#F0705A"), Gold = Color.Parse("#F4B740");
    private static readonly Color Flame = Color.Parse("#FFC25E"), Ember = Color.Parse("#D9742A"), Paper = Color.Parse("#FBF4E6");

    public static void Build()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Size = Top;
        camera.Background = Night;

        // The heights fall from band to band, and the colours blend between them. The sky ends at
        // -3.4; the far hills' line sinks at most to -2.4 - 0.55 * 1.4 = -3.17, so they reach over
        // that edge.
        Bands("Sky", (Top, Night), (4, Dusk), (0, Plum), (-2.2f, Color.Lerp(Plum, Coral, 0.55f)), (-3.4f, Color.Lerp(Coral, Gold, 0.35f)));
        Stars();
        Disc("Moon", new Vector2(2.7f, 6.6f), 0.62f, Paper);
        // A smaller disc in a colour of the sky, set off to the upper right, leaves a crescent of
        // the moon. It has to come after the moon.
        Disc("Moon's shadow", new Vector2(2.98f, 6.78f), 0.56f, Color.Lerp(Night, Dusk, 0.5f));
        Glow("Moon's light", new Vector2(2.7f, 6.6f), new Vector2(2.6f), Paper.WithAlpha(0.2f));

        Hill("Far hills", -2.4f, 0.55f, 0.8f, 1.3f, Color.Lerp(Plum, Coral, 0.3f), Color.Lerp(Plum, Coral, 0.15f));
        Hill("Hills", -3.6f, 0.6f, 0.55f, 4.1f, Plum, Color.Lerp(Plum, Dusk, 0.6f));
        Hill("Near hills", -5.1f, 0.5f, 0.42f, 0.4f, Twilight, Dusk);
        Glow("Light on the ground", new Vector2(-1.6f, -6.6f), new Vector2(5.6f, 1.9f), Ember.WithAlpha(0.55f));
        Hill("Path", -7.0f, 0.32f, 0.5f, 2.6f, Color.Lerp(Dusk, Ember, 0.18f), Night);

        Lamp(new Vector2(-1.6f, -6.9f));
        Title();
    }

    private static void Lamp(Vector2 foot)
    {
        var post = Color.Lerp(Night, Color.Black, 0.35f);
        // The lantern's parts hang on this point, the post's parts on the foot. The post ends 4.3
        // above the foot, where the arm sits, and the frame begins at 5.15 - 0.82 = 4.33, so arm
        // and frame overlap without a gap.
        var light = foot + new Vector2(0, 5.15f);
        Glow("Wide light", light, new Vector2(5.2f), Ember.WithAlpha(0.5f));
        Glow("Light", light, new Vector2(2.3f), Flame.WithAlpha(0.6f));
        Box("Post", foot + new Vector2(0, 2.1f), new Vector2(0.16f, 4.4f), post);
        Box("Foot", foot + new Vector2(0, 0.12f), new Vector2(0.62f, 0.24f), post);
        Box("Foot ring", foot + new Vector2(0, 0.4f), new Vector2(0.36f, 0.32f), post);
        Box("Arm", foot + new Vector2(0, 4.3f), new Vector2(0.74f, 0.12f), post);
        Shape("Glass", [light + new Vector2(-0.3f, -0.72f), light + new Vector2(0.3f, -0.72f), light + new Vector2(0.46f, 0.42f), light + new Vector2(-0.46f, 0.42f)],
            [Flame, Flame, Gold, Gold]);
        Glow("Flame", light + new Vector2(0, -0.2f), new Vector2(0.42f, 0.62f), Paper);
        Box("Frame", light + new Vector2(0, -0.76f), new Vector2(0.74f, 0.12f), post);
        Shape("Roof", [light + new Vector2(-0.66f, 0.4f), light + new Vector2(0.66f, 0.4f), light + new Vector2(0.2f, 0.84f), light + new Vector2(-0.2f, 0.84f)],
            [post, post, post, post]);
        Disc("Knob", light + new Vector2(0, 0.92f), 0.11f, post);
    }

    private static void Title()
    {
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        Line("Name", "Fablet", 190, Paper, 390);
        Line("Motto", "Stories by lamplight", 44, Color.Parse("#D9D3E8"), 240);

        // Needs the canvas above, since both labels become its children. The box grows with the
        // letters: size 44 gives a height of 66.
        void Line(string name, string text, float size, Color color, float height)
        {
            var label = new SceneObject(name, canvas.Object).Add<Label>();
            label.Text = text;
            label.Size = size;
            label.Color = color;
            label.Box.Size = new Vector2(1000, size * 1.5f);
            label.Object.LocalPosition = new Vector3(0, height, 0);
        }
    }

    private static void Stars()
    {
        // The fixed seed gives the same stars at every start. Each star draws three numbers, for
        // x, y and radius; one draw more or less would move all the stars after it.
        var random = new Random(7);
        for (var i = 0; i < 90; i++)
        {
            var place = new Vector2((random.NextSingle() - 0.5f) * 12, 0.5f + random.NextSingle() * 9);
            // Stars fade towards the horizon: the alpha is 0.125 at the lowest height, 0.5, and
            // nearly 0.875 at the highest, 9.5.
            Glow("Star", place, new Vector2(0.03f + 0.05f * random.NextSingle()), Paper.WithAlpha((place.Y + 1) / 12));
        }
    }

    private static void Bands(string name, params (float Height, Color Color)[] bands)
    {
        // Two points for each band, left then right. The colours are doubled in the same order,
        // and Strip counts on that layout.
        var points = bands.SelectMany(band => new[] { new Vector2(-Width / 2, band.Height), new Vector2(Width / 2, band.Height) });
        Add(name, new Mesh(points.ToArray(), colors: bands.SelectMany(band => new[] { band.Color, band.Color }).ToArray(), triangles: Strip(bands.Length)));
    }

    /// <summary>Waves from edge to edge; the upper line fades out over a pixel and a half, so that it looks smooth.</summary>
    private static void Hill(string name, float height, float swing, float pace, float shift, Color upper, Color lower)
    {
        const int steps = 96;
        const float soft = 0.015f;
        var points = new List<Vector2>();
        var colors = new List<Color>();
        var triangles = new List<ushort>();
        for (var i = 0; i <= steps; i++)
        {
            var x = Width * (i / (float)steps - 0.5f);
            // The second, faster wave keeps the ridge from looking regular. Together they reach at
            // most 1.4 times the swing from the height, and the line must stay above Bottom.
            var y = height + swing * (MathF.Sin(x * pace + shift) + 0.4f * MathF.Sin(x * pace * 2.7f + shift * 3));
            // Three points for each column, from top to bottom: the clear edge, the line itself
            // and the ground. The indices below rely on this order.
            points.AddRange([new Vector2(x, y + soft), new Vector2(x, y), new Vector2(x, Bottom)]);
            colors.AddRange([upper.WithAlpha(0), upper, lower]);
            if (i == 0)
                continue;
            // Joins this column to the one before, which the first column lacks. For i = 1 the
            // upper row gives 0, 1, 3 and 3, 1, 4; the 97 columns make 291 points, well within a
            // ushort.
            var at = 3 * i;
            for (var row = 0; row < 2; row++)
                triangles.AddRange([(ushort)(at + row - 3), (ushort)(at + row - 2), (ushort)(at + row), (ushort)(at + row), (ushort)(at + row - 2), (ushort)(at + row + 1)]);
        }
        Add(name, new Mesh([.. points], colors: [.. colors], triangles: [.. triangles]));
    }

    /// <summary>Strongest in the middle, nothing at the rim.</summary>
    private static void Glow(string name, Vector2 middle, Vector2 radius, Color color) =>
        Rings(name, middle, (Vector2.Zero, color), (radius * 0.3f, color.WithAlpha(color.A * 0.55f)), (radius * 0.6f, color.WithAlpha(color.A * 0.18f)), (radius, color.WithAlpha(0)));

    /// <summary>
    /// One colour from the middle to the radius, then a thin rim that fades to nothing, so that the
    /// edge isn't jagged.
    /// </summary>
    private static void Disc(string name, Vector2 middle, float radius, Color color) =>
        Rings(name, middle, (Vector2.Zero, color), (new Vector2(radius), color), (new Vector2(radius + 0.015f), color.WithAlpha(0)));

    /// <summary>
    /// Lays 48 points on each ring, from the inside out, and fills the space between neighbouring
    /// rings. A radius has two axes, so rings may be ellipses; a first ring of radius zero puts all
    /// its points on the middle and so closes the shape.
    /// </summary>
    private static void Rings(string name, Vector2 middle, params (Vector2 Radius, Color Color)[] rings)
    {
        const int parts = 48;
        var points = new List<Vector2>();
        var colors = new List<Color>();
        var triangles = new List<ushort>();
        for (var ring = 0; ring < rings.Length; ring++)
            for (var i = 0; i < parts; i++)
            {
                var (y, x) = MathF.SinCos(i * MathF.Tau / parts);
                points.Add(middle + new Vector2(x, y) * rings[ring].Radius);
                colors.Add(rings[ring].Color);
                if (ring == 0)
                    continue;
                // The remainder closes the circle: in ring 1 the last point, 95, is joined to 48
                // and not to 96, which belongs to the next ring.
                var (here, next) = (ring * parts + i, ring * parts + (i + 1) % parts);
                triangles.AddRange([(ushort)(here - parts), (ushort)here, (ushort)next, (ushort)(here - parts), (ushort)next, (ushort)(next - parts)]);
            }
        Add(name, new Mesh([.. points], colors: [.. colors], triangles: [.. triangles]));
    }

    /// <summary>
    /// Splits four corners along the line from the first to the third, so they must go round the
    /// outline in order and form a convex shape.
    /// </summary>
    private static void Shape(string name, Vector2[] corners, Color[] colors) => Add(name, new Mesh(corners, colors: colors, triangles: [0, 1, 2, 0, 2, 3]));

    private static void Box(string name, Vector2 middle, Vector2 size, Color color)
    {
        var box = new SceneObject(name) { LocalPosition = new Vector3(middle, 0) }.Add<SpriteRenderer>();
        box.Size = size;
        box.Color = color;
    }

    /// <summary>
    /// Mesh points already hold their place in the scene, so the object's position is left alone; a
    /// Box sets the position instead.
    /// </summary>
    private static void Add(string name, Mesh mesh) => new SceneObject(name).Add<MeshRenderer>().Mesh = mesh;

    /// <summary>
    /// Two triangles between each pair of rows: row 1 gives 2, 3, 4 and 4, 3, 5. One row gives
    /// none, and zero rows throw, as the range gets a negative count.
    /// </summary>
    private static ushort[] Strip(int rows) =>
        [.. Enumerable.Range(0, rows - 1).SelectMany(row => new[] { 0, 1, 2, 2, 1, 3 }.Select(corner => (ushort)(2 * row + corner)))];
}
