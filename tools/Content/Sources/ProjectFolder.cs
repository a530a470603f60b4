namespace Fablet.Content;

/// <summary>The project's own folders, for programs that are built inside it.</summary>
internal static class ProjectFolder
{
    public static string Root { get; } = Find(AppContext.BaseDirectory);

    /// <summary>What the build makes of content/.</summary>
    public static string BuiltContent { get; } = Path.Combine(Root, "artifacts", "content");

    /// <summary>The part of the built content that comes with the program.</summary>
    public static string PackagedContent { get; } = Path.Combine(BuiltContent, "packaged");

    /// <summary>All built content, as a content host serves it.</summary>
    public static string ServedContent { get; } = Path.Combine(BuiltContent, "host");

    private static string Find(string folder)
    {
        while (!File.Exists(Path.Combine(folder, "Fablet.slnx")))
            folder = Path.GetDirectoryName(folder) ?? throw new InvalidOperationException("This program belongs into the project's own folders.");
        return folder;
    }
}
