/// <summary>Pictures as PNG files.</summary>
public static class TextureUtility
{
    public static void SaveTexture(string path, Texture tex) => PictureFile.Save(tex, path);

    /// <summary>Null when there is no file and when it holds no picture.</summary>
    public static Texture? LoadTexture(string path) => File.Exists(path) ? PictureFile.Decode(File.ReadAllBytes(path)) : null;
}
