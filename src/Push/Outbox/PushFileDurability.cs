/*
 * Walks from a folder up to a given ancestor and flushes each directory on the way, choosing
 * Windows or Unix system calls by platform. Both native routes open the directory, flush the
 * handle and close it again. A call that fails becomes an IOException with the native error
 * number, and a platform without such calls a PlatformNotSupportedException. Nothing is kept
 * between calls.
 */
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Makes names last. Flushing a file keeps its content; that it is there under its name after a power cut takes a flush of its folder,
/// and of the folder above for a folder that was just made.
/// </summary>
internal static partial class PushFileDurability
{
    /// <summary>
    /// FlushFileBuffers demands a handle with write access, even though nothing is written to the
    /// folder.
    /// </summary>
    private const uint GenericWrite = 0x40000000;
    private const uint FileShareRead = 1;
    private const uint FileShareWrite = 2;
    private const uint FileShareDelete = 4;
    private const uint OpenExisting = 3;
    /// <summary>
    /// CreateFileW opens a directory only when this flag is set.
    /// </summary>
    private const uint FileFlagBackupSemantics = 0x02000000;
    private const int InterruptedSystemCall = 4;
    private const string LibC = "libc";
    /// <summary>
    /// Counts the starting folder too, so an ancestor more than 63 levels up isn't reached.
    /// </summary>
    private const int MaximumDirectories = 64;

    /// <summary>Flushes a folder and those above it, up to and with the given one.</summary>
    public static void FlushHierarchy(string directoryPath, string inclusiveAncestorPath) =>
        FlushHierarchy(directoryPath, inclusiveAncestorPath, FlushDirectory);

    /// <summary>
    /// Goes from child to parent: from /a/b/c with the ancestor /a it flushes /a/b/c, /a/b and /a.
    /// If both paths are the same folder, that one is flushed once.
    /// </summary>
    internal static void FlushHierarchy(string directoryPath, string inclusiveAncestorPath, Action<string> flush)
    {
        if (string.IsNullOrEmpty(directoryPath) || string.IsNullOrEmpty(inclusiveAncestorPath))
            throw new ArgumentException("Directory durability paths are required.");
        // Full paths on both sides, so that a relative path or one with ".." still meets its
        // ancestor in the comparison.
        var anchor = Path.GetFullPath(inclusiveAncestorPath);
        var current = Path.GetFullPath(directoryPath);
        for (var i = 0; i < MaximumDirectories && current is not null; i++)
        {
            flush(current);
            if (PathEquals(current, anchor))
                return;
            // Without the trim, "/a/b/" would yield "/a/b", the same folder once more. A root
            // yields null, which ends the loop.
            current = Path.GetDirectoryName(TrimTrailingSeparators(current));
        }
        // By now the folders passed on the way have been flushed, but the given ancestor wasn't
        // among them.
        throw new IOException("The outbox directory durability anchor is not an ancestor of the journal.");
    }

    public static void FlushDirectory(string directoryPath)
    {
        if (OperatingSystem.IsWindows())
            FlushWindowsDirectory(directoryPath);
        else if (OperatingSystem.IsBrowser() || OperatingSystem.IsWasi())
            throw new PlatformNotSupportedException("This platform does not expose a durable directory metadata barrier.");
        else
            FlushUnixDirectory(directoryPath);
    }

    /// <summary>
    /// Compares the text alone: a link and its target count as different folders.
    /// </summary>
    public static bool PathEquals(string left, string right) => string.Equals(
        TrimTrailingSeparators(left),
        TrimTrailingSeparators(right),
        OperatingSystem.IsWindows() ? StringComparison.OrdinalIgnoreCase : StringComparison.Ordinal);

    /// <summary>Leaves a root as it is.</summary>
    public static string TrimTrailingSeparators(string value)
    {
        // The root's length is the floor: "/" and "C:\" keep their separator, while "/a//" becomes
        // "/a".
        var rootLength = Path.GetPathRoot(value)?.Length ?? 0;
        var length = value.Length;
        while (length > rootLength && (value[length - 1] == Path.DirectorySeparatorChar || value[length - 1] == Path.AltDirectorySeparatorChar))
            length--;
        return value[..length];
    }

    /// <summary>
    /// Reads the error of the latest native call, so it has to be called before another one
    /// replaces that number.
    /// </summary>
    private static IOException OpenFault() => new(FormattableString.Invariant(
        $"The outbox directory could not be opened for a durability barrier. Native error {Marshal.GetLastPInvokeError()}."));

    private static IOException FlushFault() => new(FormattableString.Invariant(
        $"The outbox directory durability barrier failed. Native error {Marshal.GetLastPInvokeError()}."));

    private static void FlushUnixDirectory(string directoryPath)
    {
        int descriptor;
        try
        {
            // Flag 0 opens for reading only; Unix refuses to open a directory for writing, and
            // fsync takes this descriptor as well.
            descriptor = Open(directoryPath, 0);
        }
        catch (Exception exception) when (exception is DllNotFoundException or EntryPointNotFoundException)
        {
            throw new PlatformNotSupportedException("Unix directory durability APIs are unavailable.", exception);
        }
        if (descriptor < 0)
            throw OpenFault();
        try
        {
            // A signal can interrupt fsync before it is done, so that one error means another try.
            // For others the exception is built here, before the finally block's close can
            // overwrite the error number.
            while (Fsync(descriptor) != 0)
                if (Marshal.GetLastPInvokeError() != InterruptedSystemCall)
                    throw FlushFault();
        }
        finally
        {
            Close(descriptor);
        }
    }

    private static void FlushWindowsDirectory(string directoryPath)
    {
        SafeFileHandle handle;
        try
        {
            handle = CreateFileW(
                directoryPath, GenericWrite, FileShareRead | FileShareWrite | FileShareDelete, 0, OpenExisting, FileFlagBackupSemantics, 0);
        }
        catch (Exception exception) when (exception is DllNotFoundException or EntryPointNotFoundException)
        {
            throw new PlatformNotSupportedException("Windows directory durability APIs are unavailable.", exception);
        }
        using (handle)
        {
            if (handle.IsInvalid)
                throw OpenFault();
            if (!FlushFileBuffers(handle))
                throw FlushFault();
        }
    }

    [LibraryImport(LibC, EntryPoint = "open", SetLastError = true, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Open(string path, int flags);

    [LibraryImport(LibC, EntryPoint = "fsync", SetLastError = true)]
    private static partial int Fsync(int descriptor);

    [LibraryImport(LibC, EntryPoint = "close", SetLastError = true)]
    private static partial int Close(int descriptor);

    [LibraryImport("kernel32.dll", SetLastError = true, StringMarshalling = StringMarshalling.Utf16)]
    private static partial SafeFileHandle CreateFileW(
        string fileName, uint desiredAccess, uint shareMode, nint securityAttributes, uint creationDisposition, uint flagsAndAttributes,
        nint templateFile);

    [LibraryImport("kernel32.dll", SetLastError = true)]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool FlushFileBuffers(SafeFileHandle handle);
}
