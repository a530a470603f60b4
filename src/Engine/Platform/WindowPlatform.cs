using SDL;

namespace Fablet.Engine;

/// <summary>The machine as seen from a program with a window: clipboard and screen are the system's.</summary>
public class WindowPlatform : DesktopPlatform
{
    public override string Clipboard
    {
        get => SDL3.SDL_GetClipboardText() ?? "";
        set => SDL3.SDL_SetClipboardText(value);
    }

    public override void PickPictures(bool several, Action<string[]?> onPicked) => PicturePicker.Show(several, onPicked);

    public override bool KeepsScreenOn
    {
        get => !SDL3.SDL_ScreenSaverEnabled();
        set => _ = value ? SDL3.SDL_DisableScreenSaver() : SDL3.SDL_EnableScreenSaver();
    }
}
