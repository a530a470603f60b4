using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Fablet.DesktopTests;

/// <summary>An X server without a screen, on a free number.</summary>
internal sealed class VirtualDisplay : IDisposable
{
    private readonly Process server;

    public VirtualDisplay()
    {
        server = Process.Start(new ProcessStartInfo("Xvfb", "-displayfd 1 -screen 0 1280x1100x24 -nolisten tcp")
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        server.BeginErrorReadLine();
        Name = $":{server.StandardOutput.ReadLine()}";
    }

    public string Name { get; }

    /// <summary>Gives all windows this size, as players do by dragging a border.</summary>
    public void ResizeWindows(uint width, uint height)
    {
        var connection = XOpenDisplay(Name);
        _ = XQueryTree(connection, XDefaultRootWindow(connection), out _, out _, out var windows, out var count);
        for (var i = 0; i < count; i++)
            _ = XResizeWindow(connection, Marshal.ReadIntPtr(windows, i * nint.Size), width, height);
        _ = XFree(windows);
        _ = XCloseDisplay(connection);
    }

    public void Dispose()
    {
        server.Kill();
        server.WaitForExit();
        server.Dispose();
    }

    [DllImport("libX11.so.6")]
    private static extern nint XOpenDisplay(string name);

    [DllImport("libX11.so.6")]
    private static extern nint XDefaultRootWindow(nint display);

    [DllImport("libX11.so.6")]
    private static extern int XQueryTree(nint display, nint window, out nint root, out nint parent, out nint children, out uint count);

    [DllImport("libX11.so.6")]
    private static extern int XResizeWindow(nint display, nint window, uint width, uint height);

    [DllImport("libX11.so.6")]
    private static extern int XFree(nint data);

    [DllImport("libX11.so.6")]
    private static extern int XCloseDisplay(nint display);
}
