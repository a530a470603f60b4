/// <summary>Changes the gender that the reader has chosen for characters.</summary>
public sealed class GenderMenu : Component
{
    [Field] private SceneObject Content = null!;
    [Field] private SceneObject GenderRowPrefab = null!;

    private GenderRows? rows;

    public void Refresh() => (rows ??= new GenderRows(Content, GenderRowPrefab)).Refresh();

    public void OnClose() => Object.SetActive(false);

    protected override void OnCreate() => Refresh();
}
