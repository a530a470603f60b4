namespace Quorvel.MiniGame;

/// <summary>The pictures of a game.</summary>
public sealed class MiniGameAsset : EngineObject
{
    [Field] private List<Sprite> _GameSprites = [];

    /// <summary>The first of that name.</summary>
    public Sprite? GetItemSprite(string spriteName) => spriteName.Length == 0 ? null : _GameSprites.Find(sprite => sprite.Alive() && sprite.Name == spriteName);
}
