/*
 * Puts three characters of many sprites before a background and measures frames at rest, in
 * motion, with a fade and with a new face. Find stands in as the source of assets and draws a
 * picture for each path, so no game content is needed. It has to be installed before the
 * characters are made from Catalogue. Measure then changes the same three characters for every
 * figure, so a later figure starts from what the earlier ones left.
 */
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.Bench;

/// <summary>A full stage in the window that fits a full-HD screen: three characters of twenty pieces over a background. A frame has 16.7 ms.</summary>
public sealed class StagingSubject : ISubject
{
    private const int Characters = 3, Rounds = 61;

    // Skin and clothes are large, the rest is not.
    private static readonly (int Width, int Height)[] Sizes =
        [(500, 1400), (420, 700), (460, 900), (340, 500), (300, 330), .. Enumerable.Repeat((120, 90), 15)];

    /// <summary>
    /// Filled by Find: each path is made once, so the three characters share their template and
    /// pictures.
    /// </summary>
    private readonly Dictionary<string, EngineObject> assets = [];

    public string Name => "staging";

    public IEnumerable<Figure> Measure()
    {
        using var host = new HeadlessHost(506, 900);
        host.ShowFrames();
        ResourcesAsset.Source = Find;
        new SceneObject("camera").Add<Camera>();
        new SceneObject("background").Add<SpriteRenderer>().Sprite = new Sprite(Picture(1680, 2048));
        StoryDirector.Instance.StoryCode = "D001";
        // The list is needed: a bare query would create new characters each time it is enumerated.
        var stage = Enumerable.Range(0, Characters).Select(_ => CharacterStatic.CreateView("Anna", Catalogue(), null)!).ToList();
        host.Run(0.5f);

        yield return new("a frame in which nobody moves", Figure.Time(() => host.Step(), Rounds), 0.3);

        var frame = 0;
        yield return new("a frame in which all move", Work(() => Move(1)), 16.7);
        yield return new("a frame in which all move and one fades", Work(() => Move(0.5f)), 16.7);

        var emotion = 0;
        // The count alternates between smile and default, so every round really changes the face.
        yield return new("a new face", Work(() =>
        {
            stage[0].ChangeEmotion(emotion++ % 2 == 0 ? "smile" : "default");
            host.Step();
        }), 16.7);
        // The source is static and would otherwise outlive this subject.
        ResourcesAsset.Reset();

        void Move(float alpha)
        {
            frame++;
            stage[0].Alpha = alpha;
            // The characters stand at -3.2, 0 and 3.2 and swing by 0.2 to either side. Adding i
            // shifts their phase, so they don't move in step.
            for (var i = 0; i < Characters; i++)
                stage[i].Object.LocalPosition = new Vector3(-3.2f + 3.2f * i + 0.2f * MathF.Sin(frame * 0.1f + i), 0, 0);
            host.Step();
        }
    }

    /// <summary>
    /// One round goes unmeasured, for what is only done the first time. The rest is counted as
    /// processor time, while the frame at rest is timed by the clock.
    /// </summary>
    private static double Work(Action action)
    {
        action();
        return Figure.Work(action, Rounds);
    }

    private EngineObject? Find(Type type, string path)
    {
        if (assets.TryGetValue(path, out var known))
            return known;
        if (type == typeof(SceneObject))
        {
            var template = SceneObject.NewTemplate("CharacterTemplate");
            // The group is set through the field's name, as a loaded prefab would have it, so
            // renaming that field breaks this line.
            FieldPlan.Of(typeof(CharacterStatic)).Find("group")!.Set(template.Add<CharacterStatic>(), template.Add<SortingGroup>());
            return assets[path] = template;
        }
        if (type != typeof(Sprite))
            return null;
        // The last two characters of the path choose the size: dress_red_01 gets 420 by 700, and
        // both faces end in 19 and get 120 by 90. A path that doesn't end in a number throws, and
        // one above 19 is out of range.
        var (width, height) = Sizes[Math.Max(0, int.Parse(path[^2..]))];
        return assets[path] = new Sprite(Picture(width, height));
    }

    private static CharacterComponents Catalogue()
    {
        // These are 21 names for 20 numbers, since the two faces share 19. The arrays below run
        // parallel to them: the same index means the same piece, so they must stay equally long.
        string[] pieces = ["W_body_default_00", .. Enumerable.Range(1, 18).Select(static piece => $"dress_red_{piece:00}"), "W_face_default_19", "W_face_smile_19"];
        return new CharacterComponents
        {
            atlasName = "TA_figure",
            spriteNames = [.. pieces],
            localPositions = [.. pieces.Select(static (_, piece) => new Vector3(0, piece * 0.3f, 0))],
            sortingOrders = [.. Enumerable.Range(0, pieces.Length)],
            defaultRace = "W",
            defaultEmotion = "default",
            defaultPosture = "default",
            defaultDress = "red",
        };
    }

    /// <summary>An oval with soft edges.</summary>
    private static Texture Picture(int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var paint = new SKPaint { Color = SKColors.Teal, IsAntialias = true };
        surface.Canvas.DrawOval(width / 2f, height / 2f, width / 2f, height / 2f, paint);
        return new Texture(surface.Snapshot());
    }
}
