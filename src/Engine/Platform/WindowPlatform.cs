using SDL;

namespace Fablet.Engine;

/// <summary>The machine as seen from a program with a window: the clipboard is the system's.</summary>
public class WindowPlatform : DesktopPlatform
{
    public override string Clipboard
    {
        get => SDL3.SDL_GetClipboardText() ?? "";
        set => SDL3.SDL_SetClipboardText(value);
    }
}
