/// <summary>A character on the stage. Faces right, and left when its scale is mirrored.</summary>
public abstract class CharacterBase : Component;
