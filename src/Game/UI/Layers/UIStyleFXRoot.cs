using Quorvel;

/// <summary>A named place in a template where the active theme may put an effect.</summary>
public sealed class UIStyleFXRoot : Component
{
    [Field] private SceneObject? Root;
    [Field] private string FXRootName = "";

    private SceneObject? effect;

    protected override void OnStart() => UIStyleManager.Instance.TryRegisterFXRoot(FXRootName, this);

    protected override void OnDestroy() => UIStyleManager.Instance.TryDeregisterFXRoot(FXRootName, this);

    public void Refresh()
    {
        effect.Destroy();
        effect = null;
        var path = UIStyleManager.Instance.GetUIStyleFxPath(FXRootName);
        if (path.Length > 0)
            effect = ResourcesAssetHelper.Instantiate(path, Root ?? Object);
    }
}
