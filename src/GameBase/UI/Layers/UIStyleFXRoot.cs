using Quorvel;

/// <summary>A named place in a template where the active theme may put an effect.</summary>
public sealed class UIStyleFXRoot : Component
{
    [Field] private SceneObject? Root;
    [Field] private string FXRootName = "";

    /// <summary>Shows where the theme has nothing for this place: two pictures of the whole screen would cost twice as much.</summary>
    [Field] private SceneObject? Usual;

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
        Usual?.SetActive(FX is null);
    }
}
