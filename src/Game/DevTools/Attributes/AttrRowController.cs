/// <summary>An attribute's name and value. They can be typed in after a tap on the pencil.</summary>
public sealed class AttrRowController : Component
{
    [Field] private Button editBtn = null!;
    [Field] private Button subBtn = null!;
    [Field] private TextInput attrName = null!;
    [Field] private TextInput attrValue = null!;

    public bool isEditting { get; private set; }

    /// <summary>No script can name one with a blank around it.</summary>
    public string AttributeName => attrName.Text.Trim();

    public void InitRow(string key, string value, Action? deleteCallBack)
    {
        (attrName.Text, attrValue.Text) = (key, value);
        Listen(() => deleteCallBack?.Invoke());
        HideSubBtn();
        StopEdit();
    }

    public void InitNewRow(Action? deleteCallBack)
    {
        attrName.Text = attrValue.Text = "";
        Listen(() =>
        {
            DeleteNew();
            deleteCallBack?.Invoke();
        });
        StartEdit();
    }

    public void OnEditBtn()
    {
        if (isEditting)
            StopEdit();
        else
            StartEdit();
    }

    public void StartEdit() => SetEditing(true);

    public void StopEdit() => SetEditing(false);

    public void ShowSubBtn() => subBtn.Object.SetActive(true);

    public void HideSubBtn() => subBtn.Object.SetActive(false);

    public void Delete() { }

    public void DeleteNew() => Object.SetActive(false);

    /// <returns>False when the text is no value of this type: nothing is stored then.</returns>
    public bool SetAttr(EValueType type)
    {
        if (AttributeTexts.Read(attrValue.Text, type) is not { } value)
            return false;
        StoryDirector.Instance.SDM.SetAttribute(AttributeName, value);
        return true;
    }

    public void SaveNewAttr() => StoryDirector.Instance.SDM.SetAttribute(AttributeName, AttributeTexts.Guess(attrValue.Text));

    private void Listen(Action onSub)
    {
        editBtn.Clicked.RemoveAllListeners();
        editBtn.Clicked.AddListener(OnEditBtn);
        subBtn.Clicked.RemoveAllListeners();
        subBtn.Clicked.AddListener(onSub);
    }

    private void SetEditing(bool value)
    {
        isEditting = value;
        attrName.ReadOnly = attrValue.ReadOnly = !value;
    }
}
