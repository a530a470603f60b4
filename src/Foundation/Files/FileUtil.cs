namespace Quorvel.CoreUtil;

/// <summary>Folders as a whole. For single files the standard library has all that is needed.</summary>
public static class FileUtil
{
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
