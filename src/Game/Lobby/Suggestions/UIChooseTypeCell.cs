namespace Quorvel.UI;

/// <summary>One kind of story that a new player can pick.</summary>
public sealed class UIChooseTypeCell : Component
{
    [Field] public Button Btn = null!;
    [Field] private UITextLocalization TypeName = null!;
    [Field] private SceneObject Check = null!;

    public bool State { get; private set; }

    public string Type { get; private set; } = "";

    public void Init(string type)
    {
        Type = type;
        TypeName.text = "Tag_NEWBIERECOMMEND_" + type;
        SetState(false);
    }

    public void SetState(bool isChoose)
    {
        State = isChoose;
        Check.SetActive(isChoose);
    }
}
