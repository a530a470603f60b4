/*
 * Each number is looked up by its layer's name through Layers.Number once, when the class is
 * initialised, and kept for the rest of the run, so later reads cost no lookup and notice no later
 * change.
 */
namespace Quorvel.CoreUtil;

/// <summary>Numbers of the render layers.</summary>
public static class LayerMaskUtil
{
    public static readonly int LayerDefault = Layers.Number("Default");
    public static readonly int LayerScene = Layers.Number("Scene");
    public static readonly int LayerFrontChar = Layers.Number("FrontCharacter");
    public static readonly int LayerCG = Layers.Number("CG");
    public static readonly int LayerCharacter = Layers.Number("Character");
    public static readonly int LayerCharacterSilhouette = Layers.Number("CharacterSilhouette");
    public static readonly int LayerCharacterEffect = Layers.Number("CharacterEffect");
    public static readonly int LayerItem = Layers.Number("Item");
}
