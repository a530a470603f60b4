namespace Quorvel.Translate;

/// <summary>What labels call a font by its name: the first of its families that the system has, the others for characters that it lacks.</summary>
public sealed class FontAsset : EngineObject
{
    [Field] public List<string> families = [];
}
