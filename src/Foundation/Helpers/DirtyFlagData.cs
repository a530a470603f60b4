namespace Quorvel.CoreUtil;

/// <summary>Remembers that something has changed until somebody has dealt with it.</summary>
public class DirtyFlagData
{
    private bool isDirty;

    public void UpdateDirtyFlag() => isDirty = true;

    public bool IsDirty() => isDirty;

    public void ResetDirtyFlag() => isDirty = false;
}
