using System.Numerics;
using Fablet.Engine;

namespace Fablet.Content;

/// <summary>A figure as it stands in its story: with every emotion in its usual look, then with everything else that it has to put on.</summary>
internal static class FigurePreview
{
    // The figures' canvas in units, and the screen's.
    private const float FigureWidth = 7, FigureHeight = 18, Width = 10.8f, Height = 19.2f;

    /// <param name="path">Of the catalogue: "Stories/CharacterConfig/S001/S001_Anna.cfg".</param>
    /// <returns>False when it has no pieces.</returns>
    public static bool Show(CharacterComponents parts, string path)
    {
        StoryDirector.Instance.StoryCode = path.Split('/')[^2];
        Action<CharacterBase>[] looks =
        [
            .. Looks(parts.emotionArray, null, static (figure, emotion) => figure.ChangeEmotion(emotion)),
            .. Looks(parts.raceArray, parts.defaultRace, static (figure, race) => figure.ChangeRace(race)),
            .. Looks(parts.hairArray, parts.defaultHair, static (figure, hair) => figure.ChangeHair(hair)),
            .. Looks(parts.outfits.Select(static outfit => outfit.Outfit), parts.defaultOutfit, static (figure, outfit) => figure.ChangeOutfit(outfit)),
            .. Looks(parts.itemArray, parts.defaultItem, static (figure, item) => figure.ChangeItem(item)),
            .. Looks(parts.accessoryArray, null, static (figure, accessory) => figure.ChangeAccessory(accessory)),
        ];
        if (looks.Length == 0)
        {
            Log.Error($"{path} is a character without a figure: there is nothing to draw.");
            return false;
        }
        var columns = (int)MathF.Ceiling(MathF.Sqrt(looks.Length));
        var rows = (looks.Length + columns - 1) / columns;
        var (width, height) = (Width / columns, Height / rows);
        for (var i = 0; i < looks.Length; i++)
        {
            if (CharacterStatic.CreateView("", parts, null) is not { } figure)
                return false;
            figure.Object.LocalPosition = new Vector3((i % columns + 0.5f) * width - Width / 2, Height / 2 - (i / columns + 0.5f) * height, 0);
            figure.Object.LocalScale = new Vector2(Math.Min(width / FigureWidth, height / FigureHeight));
            looks[i](figure);
        }
        return true;
    }

    private static IEnumerable<Action<CharacterBase>> Looks(IEnumerable<string> choices, string? usual, Action<CharacterBase, string> putOn) =>
        choices.Where(choice => choice != usual).Select(choice => (Action<CharacterBase>)(figure => putOn(figure, choice)));
}
