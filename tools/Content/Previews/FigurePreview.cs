using System.Numerics;
using Fablet.Engine;

namespace Fablet.Content;

/// <summary>A figure as it stands in its story: with every emotion in its usual clothes, then in every outfit.</summary>
internal static class FigurePreview
{
    // The figures' canvas in units, and the screen's.
    private const float FigureWidth = 7, FigureHeight = 18, Width = 10.8f, Height = 19.2f;

    /// <param name="path">Of the catalogue: "Stories/CharacterConfig/S001/S001_Anna.cfg".</param>
    public static void Show(CharacterComponents parts, string path)
    {
        StoryDirector.Instance.StoryCode = path.Split('/')[^2];
        (string? Emotion, string? Outfit)[] looks =
        [
            .. parts.emotionArray.Select(static emotion => (emotion, (string?)null)),
            .. parts.outfits.Where(outfit => outfit.Outfit != parts.defaultOutfit).Select(static outfit => ((string?)null, outfit.Outfit)),
        ];
        var columns = (int)MathF.Ceiling(MathF.Sqrt(looks.Length));
        var rows = (looks.Length + columns - 1) / columns;
        var (width, height) = (Width / columns, Height / rows);
        for (var i = 0; i < looks.Length; i++)
        {
            if (CharacterStatic.CreateView("", parts, null) is not { } figure)
                return;
            figure.Object.LocalPosition = new Vector3((i % columns + 0.5f) * width - Width / 2, Height / 2 - (i / columns + 0.5f) * height, 0);
            figure.Object.LocalScale = new Vector2(Math.Min(width / FigureWidth, height / FigureHeight));
            figure.ChangeEmotion(looks[i].Emotion);
            figure.ChangeOutfit(looks[i].Outfit);
        }
    }
}
