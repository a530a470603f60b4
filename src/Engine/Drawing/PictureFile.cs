using SkiaSharp;

namespace Fablet.Engine;

public static class PictureFile
{
    /// <summary>As PNG; missing folders are made. I/O errors reach the caller.</summary>
    public static void Save(Texture picture, string path)
    {
        using var data = picture.Image.Encode(SKEncodedImageFormat.Png, 100);
        SafeFile.Replace(path, data.AsSpan());
    }

    /// <param name="quality">Up to 100.</param>
    public static byte[] ToJpeg(Texture picture, int quality)
    {
        using var data = picture.Image.Encode(SKEncodedImageFormat.Jpeg, quality);
        return data.ToArray();
    }

    /// <summary>Any usual kind of picture file; null for what is none.</summary>
    /// <param name="mostPixels">For files of strangers: a few kilobytes can stand for a picture that no memory holds. A larger one counts as none.</param>
    public static Texture? Decode(ReadOnlySpan<byte> file, long mostPixels = long.MaxValue) =>
        SKBitmap.DecodeBounds(file) is { IsEmpty: false } size && (long)size.Width * size.Height <= mostPixels && SKBitmap.Decode(file) is { } bitmap
            ? new Texture(SKImage.FromBitmap(bitmap)) : null;
}
