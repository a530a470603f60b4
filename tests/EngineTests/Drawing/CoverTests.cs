/*
 * Stacks an opaque page over a lobby canvas shown by a camera, and finds out which pictures are
 * painted by watching who reads their textures. The constructor builds the scene and draws it
 * once; each case then clears the marks, changes the page in one way and draws again. While the
 * page hides the whole screen, the lobby's picture must stay unread, and any gap or transparency
 * must bring it back.
 */
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Drawing;

/// <summary>What lies under a page that hides all of it isn't painted: neither another page nor what cameras show.</summary>
public sealed class CoverTests : IDisposable
{
    private readonly HeadlessHost host = new(270, 480);
    /// <summary>
    /// One lies in the lobby under the page, the other on the page itself and proves that a drawing
    /// took place.
    /// </summary>
    private readonly WatchedTexture below, above;
    private readonly Image page;

    public CoverTests()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        // This effect copies what the camera shows, which is why the lobby is painted in the first
        // drawing although the page covers it.
        camera.AddEffect(new BlurredCopyEffect(new RenderTexture(68, 120)) { Size = 20 });
        var lobby = new SceneObject("lobby").Add<Canvas>();
        lobby.Camera = camera;
        below = Show(lobby.Object);
        var pages = new SceneObject("pages").Add<Canvas>();
        pages.Order = 1;
        Show(pages.Object);
        page = new SceneObject("page", pages.Object).Add<Image>();
        (page.Fill, page.Box.Size) = (Color.Parse("#1B1A33"), pages.Box.Size);
        above = Show(page.Object);
        host.ShowFrames();
        host.Step();
    }

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData("as it is", false)]
    [InlineData("faded", true)]
    [InlineData("fading with all below", true)]
    [InlineData("half clear", true)]
    [InlineData("round", true)]
    [InlineData("coming in", true)]
    [InlineData("turned", true)]
    [InlineData("cut", true)]
    [InlineData("away", true)]
    public void OnlyAPageThatHidesAllSparesTheRest(string state, bool isSeen)
    {
        // Glass in front may show what was there: it is drawn once.
        Assert.True(below.IsSeen);
        // Both were read during the constructor's step, so the marks must be cleared before the
        // drawing that counts.
        below.IsSeen = above.IsSeen = false;
        switch (state)
        {
            case "faded": page.Alpha = 0.99f; break;
            case "fading with all below": page.Object.Parent!.Add<CanvasGroup>().Alpha = 0.99f; break;
            case "half clear": page.Fill = Fill.Parse("#1B1A33>#1B1A3300"); break;
            case "round": page.Radius = new Corners(8, 0, 0, 0); break;
            // Four units are enough to leave a strip along one edge uncovered.
            case "coming in": page.Box.AnchoredPosition = new Vector2(0, -4); break;
            case "turned": page.Object.LocalAngle = 1; break;
            case "cut": page.Object.Parent!.Add<RectMask>(); break;
            case "away": page.Object.SetActive(false); break;
        }
        // "as it is" changes nothing, yet the page's own picture is expected to be painted again.
        Redraw.Request();
        host.Step();
        // A page that is switched off takes its child picture with it, so only "away" expects the
        // upper one unseen.
        Assert.Equal((isSeen, state != "away"), (below.IsSeen, above.IsSeen));
    }

    private static WatchedTexture Show(SceneObject parent)
    {
        var texture = new WatchedTexture();
        var picture = new SceneObject("picture", parent).Add<RawImage>();
        (picture.Texture, picture.Box.Size) = (texture, new Vector2(100, 100));
        return texture;
    }

    /// <summary>
    /// Counts as seen once its Image is read. Width and Height are constants, so asking for the
    /// size leaves no mark.
    /// </summary>
    private sealed class WatchedTexture() : Texture(SKImage.Create(new SKImageInfo(4, 4)))
    {
        public bool IsSeen { get; set; }

        public override int Width => 4;

        public override int Height => 4;

        public override SKImage Image
        {
            get
            {
                IsSeen = true;
                return base.Image;
            }
        }
    }
}
