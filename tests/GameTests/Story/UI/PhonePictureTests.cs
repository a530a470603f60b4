using SkiaSharp;

namespace Fablet.GameTests;

public sealed class PhonePictureTests
{
    [Fact]
    public void APictureInFullHidesTheTelephone()
    {
        using var screen = new ReadingScreen(720, 1280, "S003");
        screen.Read("*AddChat (Mira)", "*SendPicture Mira (File low_tide) #Pic_a", "*RemoveChat");
        screen.Run(2);
        screen.Tap(screen.Button("ImageBtn")!);
        screen.Run(1);
        Assert.Equal(SKColor.Parse("#0F0E22"), screen.World.Host.Picture().GetPixel(360, 1100));
        screen.Tap(screen.Button("CloseLarge")!);
        screen.Run(1);
        Assert.Null(screen.Button("CloseLarge"));
    }
}
