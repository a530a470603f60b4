namespace Fablet.Engine;

public sealed class Camera : Component;
