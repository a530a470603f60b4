using System.Runtime.InteropServices;
using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Effect;
using Quorvel.PostProcessing;
using Quorvel.Scene;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>
/// The effects of the project's stories, over a page with somebody on it, in a place where nothing else moves. The pictures lie next to the
/// tests in "effects".
/// </summary>
public sealed class EffectTests
{
    /// <summary>Twice what a window of thirty pictures a second has for each: there is no graphics card here, and other tests share the processor's caches.</summary>
    private static readonly TimeSpan LongestFrame = TimeSpan.FromMilliseconds(66);

    [Theory]
    [InlineData("ink", "*AddEffect Screen_Ink", "Anna: During.", "*RemoveEffect Screen_Ink")]
    [InlineData("shake", "*AddEffect Screen_Shake", "Anna: During.", "*RemoveEffect Screen_Shake")]
    [InlineData("sea", "*AddAnim (File sea_walls)", "Narrator: During.", "*RemoveAnim")]
    public void AnEffectComesPlaysAndLeavesNothing(string name, string add, string line, string remove)
    {
        using var screen = new ReadingScreen(720, 1280);
        screen.Read("*Scene (Time 0|Position Middle) sea_floor_still", "Narrator: Before.", add, line, remove, "Narrator: After.");
        Rest("Before.");
        using var before = screen.World.Host.Picture();
        screen.Tap();
        foreach (var (moment, seconds) in ((string, float)[])[("1", 0.7f), ("2", 2), ("3", 6)])
        {
            screen.Run(seconds);
            Save(moment);
        }
        using var during = screen.World.Host.Picture();
        Assert.True(Differences(before, during) > 0.01, "Nothing shows.");
        AssertFast(screen);
        screen.Tap();
        Rest("After.");
        screen.Run(1);
        Save("after");
        using var after = screen.World.Host.Picture();
        Assert.True(Differences(before, after) < 0.001, "Something stays.");
        Assert.Empty(screen.World.Faults);

        void Rest(string text)
        {
            Assert.True(screen.World.Host.RunUntil(() => screen.Text == text), screen.Text);
            screen.Run(2);
        }

        void Save(string moment) => screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "effects", $"{name} {moment}.png"));
    }

    /// <summary>A clip can drain the colours of a picture and bring its camera closer. Gone, it has changed nothing, and the camera has nothing more to do.</summary>
    [Fact]
    public void AnAnimationChangesTheWholePicture()
    {
        using var screen = new ReadingScreen(270, 480);
        Bring("Screen_Faint", """
            <node name="Screen_Faint">
              <PostProcessVolume><Grayscale intensity="0"/></PostProcessVolume>
              <PostProcessSettingsFloatControl value1Enabled="true"><bindings name="value1" entry="Grayscale_Intensity"/></PostProcessSettingsFloatControl>
              <SceneCameraProxy sizeEnabled="true"/>
            </node>
            """, """
            <clips>
              <state name="in" duration="1">
                <track property="PostProcessSettingsFloatControl.value1" from="0" to="1"/>
                <track property="SceneCameraProxy.size" from="10.24" to="8"/>
              </state>
            </clips>
            """);
        var camera = StoryScene.SceneCamera!;
        screen.Read("*Scene (Time 0|Position Middle) keeper_kitchen", "*AddEffect Screen_Faint", "Narrator: Grey.", "*RemoveEffect Screen_Faint", "Narrator: Bright.");
        screen.Run(4);
        Assert.Equal((0, 8f), (MostColor(), camera.Size));
        screen.Tap();
        screen.Run(2);
        Assert.True(MostColor() > 100);
        Assert.Equal((0, 10.24f), (camera.Effects.Count, camera.Size));

        // Of the picture above the boxes: grey has none.
        int MostColor()
        {
            using var picture = screen.World.Host.Picture();
            return Enumerable.Range(0, 100).Select(i => picture.GetPixel(i % 10 * 27, 120 + i / 10 * 15))
                .Max(static color => Math.Max(color.Red, Math.Max(color.Green, color.Blue)) - Math.Min(color.Red, Math.Min(color.Green, color.Blue)));
        }
    }

    /// <summary>Over a page with somebody on it, who is drawn by a camera of their own.</summary>
    [Theory]
    [InlineData("blur", """<PostProcessVolume><GaussianBlur blurSize="3" blurTimes="4"/></PostProcessVolume>""")]
    [InlineData("grey", """<PostProcessVolume><Grayscale intensity="1"/></PostProcessVolume>""")]
    [InlineData("hue", """<PostProcessVolume><GrayscaleWithHue intensity="1" color="#F4A040"/></PostProcessVolume>""")]
    [InlineData("mask", """<PostProcessVolume><SceneColorMask color="#1B1A3380"/></PostProcessVolume>""")]
    [InlineData("focus", """<PostProcessVolume><DepthOfField focalLength="100"/></PostProcessVolume>""")]
    [InlineData("shade", """<PostProcessVolume><AmbientOcclusion intensity="1" thicknessModifier="3"/></PostProcessVolume>""")]
    [InlineData("broken", """<ScreenBroken NormalScale="0.05"/>""")]
    public void WholePicturesChangeInTime(string name, string effect)
    {
        using var screen = new ReadingScreen(720, 1280);
        Bring("Screen_Whole", $"""<node name="Screen_Whole"> {effect} </node>""", """<clips> <state name="in" duration="1"/> <state name="out" duration="0.1"/> </clips>""");
        screen.Read("*Scene (Time 0|Position Middle) sea_floor_still", "Anna: Before.", "*AddEffect Screen_Whole", "Anna: During.", "*RemoveEffect Screen_Whole", "Anna: After.");
        screen.Run(3);
        using var before = screen.World.Host.Picture();
        screen.Tap();
        screen.Run(3);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "effects", $"whole {name}.png"));
        using var during = screen.World.Host.Picture();
        Assert.True(Differences(before, during) > 0.1, "Nothing shows.");
        AssertFast(screen);
        screen.Tap();
        screen.Run(3);
        using var after = screen.World.Host.Picture();
        Assert.True(Differences(before, after) < 0.001, "Something stays.");
        Assert.Empty(screen.World.Faults);
    }

    /// <summary>A clip moves a control's value, which goes to the setting that its binding names.</summary>
    [Theory]
    [InlineData("Bool", "AmbientOcclusion_AmbientOnly", "true")]
    [InlineData("Int", "DepthOfField_FocalLength", "85")]
    [InlineData("Color", "AmbientOcclusion_Color", "#102030")]
    [InlineData("Color", "GrayscaleWithHue_Color", "#102030")]
    [InlineData("Color", "SceneColorMask_Color", "#102030")]
    [InlineData("Float", "AmbientOcclusion_Intensity", "0.5")]
    [InlineData("Float", "AmbientOcclusion_ThicknessModifier", "2")]
    [InlineData("Float", "Grayscale_Intensity", "0.5")]
    [InlineData("Float", "GrayscaleWithHue_Intensity", "0.5")]
    [InlineData("Float", "GaussianBlur_BlurSize", "3")]
    public void AControlReachesItsVolume(string type, string entry, string value)
    {
        using var world = new GameWorld();
        var names = entry.Split('_');
        var template = ViewReader.Read($"""
            <node name="Effect">
              <PostProcessVolume><{names[0]}/></PostProcessVolume>
              <PostProcessSettings{type}Control value2="{value}" value2Enabled="true"><bindings name="value2" entry="{entry}"/></PostProcessSettings{type}Control>
            </node>
            """, "Effect", new ViewContext(), out var faults);
        Assert.Empty(faults);
        var setting = template.Instantiate().Get<PostProcessVolume>()!.Settings.Single();
        world.Host.Step();
        var property = setting.GetType().GetProperty(names[1])!;
        Assert.Equal(Convert.ChangeType(ValueReader.Read(value, property.PropertyType), property.PropertyType), property.GetValue(setting));
    }

    /// <summary>They are drawn by a camera of their own. It has the scene's picture before it.</summary>
    [Theory]
    [InlineData("Scene", false)]
    [InlineData("Character", true)]
    public void AVolumesLayerSaysWhetherPeopleChangeToo(string layer, bool isGrey)
    {
        using var screen = new ReadingScreen(270, 480);
        Bring("Screen_Grey", $"""<node name="Screen_Grey"> <node name="Volume" layer="{layer}"> <PostProcessVolume><Grayscale intensity="1"/></PostProcessVolume> </node> </node>""", """<clips> <state name="in" duration="1"/> </clips>""");
        screen.Read("*Scene (Time 0|Position Middle) name_archive", "*AddEffect Screen_Grey", "Anna: Grey?");
        screen.Run(3);
        using var picture = screen.World.Host.Picture();
        var hair = picture.GetPixel(192, 100);
        Assert.Equal(isGrey, hair.Red - hair.Blue < 5);
    }

    [Fact]
    public void ASignTellsWhoIsOnThePhone()
    {
        using var screen = new ReadingScreen(720, 1280);
        screen.Read("*Scene (Time 0|Position Middle) sea_floor_still", "Anna: Before.", "Anna{State PhoneCalling}: During.", "Anna: After.");
        screen.Run(3);
        using var before = screen.World.Host.Picture();
        screen.Tap();
        screen.Run(3);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "effects", "phone.png"));
        using var during = screen.World.Host.Picture();
        screen.Tap();
        screen.Run(3);
        using var after = screen.World.Host.Picture();
        Assert.True(Differences(before, during) > 0.003, "Nothing shows.");
        Assert.True(Differences(before, after) < 0.001, "Something stays.");
    }

    [Fact]
    public void ASceneIsWhirledAwayInTime()
    {
        using var screen = new ReadingScreen(720, 1280);
        screen.Read("*Scene (Time 0|Position Middle) name_archive", "Narrator: Before.", "*Scene (Type Distortion|Position Middle) keeper_kitchen", "Narrator: After.");
        screen.Run(3);
        screen.Tap();
        screen.Run(0.2f);
        AssertFast(screen);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "After."), screen.Text);
    }

    /// <summary>Ice that is still growing grows on before it goes.</summary>
    [Theory]
    [InlineData(0.3f, "in", "out")]
    [InlineData(2, "out", "out")]
    public void IceLeavesWhenItHasCome(float seconds, string atOnce, string later)
    {
        using var screen = new ReadingScreen(270, 480);
        Bring("IceScreen", """<node name="IceScreen"> <IceScreen Left="#Cell" IceEffect="#Cell"/> <node name="Cell"> <Animator/> </node> </node>""",
            """<clips> <state name="in" duration="1"/> <state name="out" duration="0.5"/> </clips>""");
        screen.Read("*AddEffect IceScreen", "Narrator: Cold.");
        screen.Run(seconds);
        var ice = Scenes.FindFirst<IceScreen>()!;
        var cell = ice.Object.GetInChildren<Animator>()!;
        Assert.Equal(-StoryScene.SceneCamera!.View.Width / 2, cell.Object.Position.X, 0.01f);
        StoryDisplayManager.Instance.EffectManager.RemoveEffect(Stage.Line<LineEffect>("*RemoveEffect IceScreen"));
        Assert.Equal(atOnce, cell.CurrentState);
        screen.Run(1.2f);
        Assert.Equal(later, cell.CurrentState);
    }

    /// <summary>The story goes on shortly before the end of a clip, in which people look as they do in the story.</summary>
    [Fact]
    public void AClipLetsTheStoryGoOn()
    {
        using var screen = new ReadingScreen(270, 480);
        Bring("film", """
            <node name="film">
              <CGPlayer _camera="#Lens" _unlockAdvanceTime="1"/> <PlayableDirector duration="3"/>
              <camera name="Lens" size="5"/>
              <node name="Anna"> <SpineSkeleton attachments="VFX/Film"/> <sprite name="hair_1_1"/> <sprite name="hair_1_2"/> </node>
            </node>
            """, "<clips/>");
        var content = ResourcesAsset.Source!;
        var hair = ResourcesAsset.Load<Sprite>("Icons/heart");
        ResourcesAsset.Source = (type, path) => path == "VFX/Film/default/hair_default_2" ? hair : path.StartsWith("VFX/Film") ? null : content(type, path);
        screen.Read("*Scene (Time 0|Position Middle) keeper_kitchen", "Anna: Before.", "*PlayCG film (Type CrossDress|Name Anna)", "Narrator: After.");
        screen.Run(3);
        screen.Tap();
        screen.Run(1.5f);
        var film = Scenes.FindFirst<CGPlayer>()!.Object;
        Assert.Equal((null, hair), (film.FindDeep("hair_1_1")!.Get<SpriteRenderer>()!.Sprite, film.FindDeep("hair_1_2")!.Get<SpriteRenderer>()!.Sprite));
        Assert.NotEqual("After.", screen.Text);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "After."), screen.Text);
        Assert.True(screen.World.Host.RunUntil(() => !film.Alive()));
    }

    /// <summary>Things that move are filmed for the view that shows them, and by nobody else.</summary>
    [Fact]
    public void AMovingThingIsFilmed()
    {
        using var screen = new ReadingScreen(270, 480);
        var thing = SceneObject.NewTemplate("thing");
        (thing.Add<SpriteRenderer>().Size, thing.Get<SpriteRenderer>()!.Color) = (new(1, 1), Color.Parse("#FF0000"));
        var display = new ItemDisplayEvent { IsDisplayItem = true, ItemObj = thing, Size = (400, 200) };
        TamberEventManager.Raise(display);
        screen.World.Host.Picture().Dispose();
        var film = display.Texture!;
        Assert.Equal((200, 100), (film.Width, film.Height));
        using var picture = SKBitmap.FromImage(film.Image);
        Assert.Equal((new SKColor(255, 0, 0), 0), (picture.GetPixel(100, 50), picture.GetPixel(60, 50).Alpha));
        TamberEventManager.Raise(new ItemDisplayEvent());
        screen.Run(0.1f);
        Assert.Null(Scenes.FindRoot("StoryScene")!.FindDeep("Items")!.Children.FirstOrDefault());
    }

    [Fact]
    public void AFrozenSceneCanBeWhirledAwayAnewAndABlurredOneTakenAnew()
    {
        using var screen = new ReadingScreen(270, 480);
        screen.Read("*Scene (Time 0|Position Middle) name_archive", "Narrator: Before.");
        screen.Run(1);
        var ends = 0;
        var whirl = ResourcesAssetHelper.LoadComponent<UISceneDistortion>(ResourcesRoute.UIWidget("UISceneDistortion"), UIStoryScene.UIInteractable)!;
        whirl.Init(static () => { }, () => ends++);
        screen.Run(0.7f);
        whirl.ReStart();
        screen.Run(0.7f);
        Assert.Equal((0, true), (ends, whirl.Alive()));
        screen.Run(0.5f);
        Assert.Equal((1, false), (ends, whirl.Alive()));

        var template = ViewReader.Read("""<box name="Mask" stretch="0"><RawImage/><UISceneBlurMask _blurImage="#"/></box>""", "Mask", new ViewContext(), out var faults);
        Assert.Empty(faults);
        var mask = template.Instantiate(UIStoryScene.UIInteractable).Get<UISceneBlurMask>()!;
        var image = mask.Get<RawImage>()!;
        screen.Run(0.1f);
        var first = image.Texture;
        Assert.NotNull(first);
        mask.DisableBlur();
        Assert.Null(image.Texture);
        mask.EnableBlur();
        screen.Run(0.1f);
        Assert.True(image.Texture is not null && image.Texture != first);
    }

    /// <summary>What this thread has worked so far: other tests run beside it.</summary>
    private static TimeSpan Worked()
    {
        const int threadClock = 3;
        Assert.Equal(0, clock_gettime(threadClock, out var time));
        return TimeSpan.FromSeconds(time.Seconds) + TimeSpan.FromMicroseconds(time.Nanoseconds / 1000);
    }

    [DllImport("libc")]
    private static extern int clock_gettime(int clock, out Moment time);

    private static void AssertFast(ReadingScreen screen)
    {
        var times = new List<TimeSpan>();
        for (var i = 0; i < 30; i++)
        {
            var start = Worked();
            screen.World.Host.Step();
            screen.World.Host.Picture().Dispose();
            times.Add(Worked() - start);
        }
        // The best frames tell what the effect costs.
        times.Sort();
        Assert.True(times[3] < LongestFrame, $"A frame takes {times[3].TotalMilliseconds:0.0} ms.");
    }

    /// <summary>An effect that the content doesn't have.</summary>
    private static void Bring(string name, string view, string clips)
    {
        var template = ViewReader.Read(view, name, new ViewContext(), out var faults);
        Assert.Empty(faults);
        (template.GetInChildren<Animator>(includeInactive: true) ?? template.Add<Animator>()).Clips = AnimationParser.Parse(clips, name);
        var content = ResourcesAsset.Source!;
        ResourcesAsset.Source = (type, path) => path.StartsWith("VFX/") && path.EndsWith("/" + name) ? template : content(type, path);
    }

    /// <summary>The part of the upper half, above all boxes, that isn't the same.</summary>
    private static double Differences(SKBitmap one, SKBitmap other)
    {
        var (count, all) = (0, 0);
        for (var y = one.Height / 6; y < one.Height / 2; y += 4)
            for (var x = 0; x < one.Width; x += 4, all++)
            {
                var (a, b) = (one.GetPixel(x, y), other.GetPixel(x, y));
                if (Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue) > 12)
                    count++;
            }
        return (double)count / all;
    }

    private struct Moment
    {
        public long Seconds, Nanoseconds;
    }
}
