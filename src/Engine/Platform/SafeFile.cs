namespace Fablet.Engine;

/// <summary>Files are replaced whole: a crash leaves the old content or the new, never a part.</summary>
public static class SafeFile
{
    /// <summary>Any thread. I/O errors reach the caller; the old file stands then.</summary>
    /// <param name="isPrivate">Nobody but the user of the machine may read it.</param>
    public static void Replace(string path, ReadOnlySpan<byte> content, bool isPrivate = false)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var temporary = $"{path}.{Guid.NewGuid():N}.tmp";
        try
        {
            var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
            // On Windows the rights of the user's folders keep others out.
            if (isPrivate && !OperatingSystem.IsWindows())
                options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
            using (var stream = new FileStream(temporary, options))
            {
                stream.Write(content);
                stream.Flush(flushToDisk: true);
            }
            File.Move(temporary, path, overwrite: true);
        }
        catch
        {
            File.Delete(temporary);
            throw;
        }
    }

    public static void Replace(string path, string content) => Replace(path, System.Text.Encoding.UTF8.GetBytes(content));

    /// <summary>Keeps a damaged file for a later look, out of the way of the next start. Answers its new path, null when that failed.</summary>
    public static string? MoveAside(string path)
    {
        var aside = $"{path}.damaged-{DateTime.UtcNow:yyyyMMdd-HHmmss-fff}";
        try
        {
            File.Move(path, aside, overwrite: true);
            return aside;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[SafeFile] Could not move {path} aside: {exception.Message}");
            return null;
        }
    }
}
