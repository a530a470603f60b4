namespace Quorvel.CoreUtil;

/// <summary>Files and folders by their full paths. Errors reach the caller.</summary>
public static class FileUtil
{
    public static string ReadAllText(string path) => File.ReadAllText(path);

    public static byte[] ReadAllBytes(string path) => File.ReadAllBytes(path);

    public static void WriteAllText(string path, string text) => SafeFile.Replace(path, text);

    public static void WriteAllBytes(string path, byte[] data) => SafeFile.Replace(path, data);

    public static bool IsFileExist(string path) => File.Exists(path);

    public static bool isDirectoryExist(string path) => Directory.Exists(path);

    /// <summary>With every missing parent.</summary>
    public static void CreateDirectory(string dirPath) => Directory.CreateDirectory(dirPath);

    public static void DeleteFile(string path) => File.Delete(path);

    /// <summary>Never over another file.</summary>
    public static void MoveFile(string oldPath, string newPath) => File.Move(oldPath, newPath);

    public static void RenameFile(string oldPath, string newPath) => MoveFile(oldPath, newPath);

    public static void CopyFile(string oldPath, string newPath, bool overwrite) => File.Copy(oldPath, newPath, overwrite);

    /// <summary>Files of the same name are replaced, others in the target stay.</summary>
    public static void CopyDirectory(string srcPath, string dstPath)
    {
        Directory.CreateDirectory(dstPath);
        foreach (var file in Directory.GetFiles(srcPath))
            File.Copy(file, Path.Combine(dstPath, Path.GetFileName(file)), overwrite: true);
        foreach (var folder in Directory.GetDirectories(srcPath))
            CopyDirectory(folder, Path.Combine(dstPath, Path.GetFileName(folder)));
    }

    public static void DeleteDirectory(string path, bool recursive)
    {
        if (Directory.Exists(path))
            Directory.Delete(path, recursive);
    }

    public static string[] GetFilesNoRecursive(string path) => Directory.GetFiles(path);

    public static string[] GetDirectoriesNoRecursive(string path) => Directory.GetDirectories(path);

    /// <summary>At any depth: a folder's own files first, then those of one subfolder after the other.</summary>
    public static List<string> GetFiles(string path)
    {
        var files = new List<string>();
        GetFiles(path, files);
        return files;
    }

    /// <summary>Appends them.</summary>
    public static void GetFiles(string path, List<string> resultList)
    {
        resultList.AddRange(Directory.GetFiles(path));
        foreach (var folder in Directory.GetDirectories(path))
            GetFiles(folder, resultList);
    }
}
