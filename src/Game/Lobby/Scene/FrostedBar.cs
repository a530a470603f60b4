namespace Quorvel.UI;

/// <summary>The glass of the lobby's bars.</summary>
internal static class FrostedBar
{
    public static void Switch(Glass? glass, bool isOn)
    {
        if (glass.Alive())
            glass.Enabled = isOn;
    }

    public static void ShowBehind(Glass? glass, Texture? blurred)
    {
        if (!glass.Alive())
            return;
        glass.Material = glass.Material?.Copy() ?? new Material();
        glass.Material.SetTexture("_BlurTexture", blurred);
    }
}
