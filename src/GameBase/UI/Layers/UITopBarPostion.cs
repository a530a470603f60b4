using System.Numerics;

namespace Quorvel.UI;

/// <summary>Gives strips that line up with the top bar its height in the lobby's layer.</summary>
public class UITopBarPostion : Component
{
    protected override void OnStart() => Convert(Object);

    internal static void Convert(SceneObject strip)
    {
        // The strip grows downwards: what stands in it keeps its place.
        if (UIChiefDirector.Instance is { } director)
            strip.Box.OffsetMin -= new Vector2(0, director.GetConversionScale(strip.Box.Height) - strip.Box.Height);
    }
}

/// <summary>The same for the bar of a page that covers the lobby.</summary>
public sealed class UISubViewNavigation : UITopBarPostion;
