public sealed class ScriptTestItem : Component
{
    [Field] public Label FileName = null!;
    [Field] private Image Back = null!;

    private int index;
    private Action<int>? onClick;

    public void Init(string assetPath, int index, Action<int>? ClickAction) => (this.index, onClick) = (index, ClickAction);

    public void OnClick() => onClick?.Invoke(index);

    public void Refresh(Color color) => Back.Color = color;
}
