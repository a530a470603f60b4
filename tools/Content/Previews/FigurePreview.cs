using System.Numerics;
using Fablet.Engine;

namespace Fablet.Content;

/// <summary>A figure with every emotion in its usual clothes, then in every outfit.</summary>
internal static class FigurePreview
{
    // The figures' canvas in units, and the screen's.
    private const float FigureWidth = 7, FigureHeight = 18, Width = 10.8f, Height = 19.2f;

    public static void Show(CharacterComponents parts, string folder)
    {
        var looks = parts.emotionArray.Select(emotion => (Emotion: emotion, Outfit: parts.defaultOutfit))
            .Concat(parts.outfits.Where(outfit => outfit.Outfit != parts.defaultOutfit).Select(outfit => (Emotion: parts.defaultEmotion, Outfit: outfit.Outfit))).ToList();
        var columns = (int)MathF.Ceiling(MathF.Sqrt(looks.Count));
        var rows = (looks.Count + columns - 1) / columns;
        var (width, height) = (Width / columns, Height / rows);
        for (var i = 0; i < looks.Count; i++)
        {
            var figure = new SceneObject(looks[i].Emotion)
            {
                LocalPosition = new Vector3((i % columns + 0.5f) * width - Width / 2, Height / 2 - (i / columns + 0.5f) * height, 0),
                LocalScale = new Vector2(Math.Min(width / FigureWidth, height / FigureHeight)),
            };
            foreach (var name in Pieces(parts, looks[i].Emotion, parts.GetOutfitComposite(looks[i].Outfit)))
            {
                var index = parts.GetSpriteIndex(name);
                var piece = new SceneObject(name, figure) { LocalPosition = parts.GetLocalPosition(index) with { Z = parts.GetSortingOrder(index) * -0.25f } };
                piece.Add<SpriteRenderer>().Sprite = ResourcesAsset.Load<Sprite>(folder + name);
            }
        }
    }

    private static IEnumerable<string> Pieces(CharacterComponents parts, string emotion, OutfitComposite? outfit) =>
    [
        .. parts.GetFaceSpriteList(parts.defaultRace, emotion),
        .. parts.GetBodySpriteList(parts.defaultRace, outfit?.Posture is { Length: > 0 } posture ? posture : parts.defaultPosture),
        .. parts.GetHairSpriteList(parts.defaultHair),
        .. parts.GetCoatSpriteList(outfit?.Coat ?? parts.defaultCoat),
        .. parts.GetTrousersSpriteList(outfit?.Trousers ?? parts.defaultTrousers),
        .. parts.GetSuitSpriteList(outfit?.Suit ?? parts.defaultSuit),
        .. parts.GetDressSpriteList(outfit?.Dress ?? parts.defaultDress),
        .. parts.GetShoesSpriteList(outfit?.Shoes ?? parts.defaultShoes),
        .. parts.GetAccessoryArraySpriteList(parts.defaultAccessoryArray),
    ];
}
