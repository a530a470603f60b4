/// <summary>Stands where an object is wanted and none is meant.</summary>
public sealed class Null;
