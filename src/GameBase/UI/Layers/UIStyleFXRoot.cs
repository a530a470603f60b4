using Quorvel;

/// <summary>A named place in a template where the active theme may put an effect.</summary>
public sealed class UIStyleFXRoot : Component
{
    [Field] private SceneObject? Root;
    [Field] private string FXRootName = "";

    /// <summary>What the theme has put here; null for nothing.</summary>
    public SceneObject? FX { get; private set; }

    protected override void OnStart() => UIStyleManager.Instance.TryRegisterFXRoot(FXRootName, this);

    protected override void OnDestroy() => UIStyleManager.Instance.TryDeregisterFXRoot(FXRootName, this);

    public void Refresh()
    {
        FX.Destroy();
        FX = null;
        var path = UIStyleManager.Instance.GetUIStyleFxPath(FXRootName);
        if (path.Length > 0)
            FX = ResourcesAssetHelper.LoadGameObject(path, Root ?? Object);
    }
}
