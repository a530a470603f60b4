using Quorvel;

/// <summary>Where the pictures of one layout stand, in their order.</summary>
public sealed class ParentPos
{
    [Field] public List<SceneObject> Transforms = [];
}

/// <summary>Lays out the pictures of an item choice: there is an arrangement for each number of them.</summary>
public sealed class UIItemChoiceGroup : Component
{
    /// <summary>Used again in every layout.</summary>
    [Field] private List<UIItemChoiceImage> buttons = [];

    /// <summary>The layouts: the first for one picture, the second for two, and so on.</summary>
    [Field] private List<SceneObject> positions = [];

    [Field] private List<ParentPos> parentPositions = [];

    /// <summary>Seconds.</summary>
    [Field] private float firstBtnInDelay = 0.3f, btnInDelay = 0.12f;

    private readonly TweenRecorder _tweenRecorder = new();
    private List<LineOption> activeOptions = [];
    private Action<LineOption>? onSelected;

    /// <param name="action">Gets the option whose picture the reader has tapped.</param>
    public void Init(LineGroupChoice lgc, Action<LineOption> action)
    {
        onSelected = action;
        foreach (var part in positions.Concat(buttons.Select(static button => button.Object)))
            part.SetActive(false);
        activeOptions = lgc.Options.FindAll(static option => option.CanVisit && !ANTLRUtility.HasMetHideCondition(option));
        var layout = Math.Min(activeOptions.Count, positions.Count) - 1;
        if (layout < 0)
            return;
        positions[layout].SetActive(true);
        var places = parentPositions[layout].Transforms;
        for (var i = 0; i < places.Count; i++)
        {
            var (button, option) = (buttons[i], activeOptions[i]);
            button.Object.SetParent(places[i], keepWorldPlace: false);
            button.Init(option, () => OnClickButton(option), lgc.Tag);
        }
        if (places.Count == 1)
            buttons[0].Enlarge();
        var shield = UnreadShield.Raise(Object);
        _tweenRecorder.DODelay(firstBtnInDelay, () => PlayButtonInAnim(places.Count)).OwnedBy(Object);
        _tweenRecorder.DODelay(firstBtnInDelay + btnInDelay * (places.Count - 1), () =>
        {
            SetAllButtonsInteractable(true);
            shield.CameAt = Time.Now;
        }).OwnedBy(Object);
    }

    public void SetAllButtonsInteractable(bool value) => buttons.ForEach(button => button.SetInteractable(value));

    protected override void OnCreate() => TamberEventManager.AddListener<ClickItemChoiceConfirmEvent>(OnConfirmed);

    protected override void OnDestroy() => TamberEventManager.RemoveListener<ClickItemChoiceConfirmEvent>(OnConfirmed);

    private void OnConfirmed(ClickItemChoiceConfirmEvent _) => SetAllButtonsInteractable(false);

    private void PlayButtonInAnim(int count)
    {
        for (var i = 0; i < count; i++)
            _tweenRecorder.DODelay(btnInDelay * i, buttons[i].Open).OwnedBy(Object);
    }

    /// <summary>Its shade falls on the others.</summary>
    private void SetButtonToFront(LineOption option) => buttons[activeOptions.IndexOf(option)].Object.Parent!.SetAsLastSibling();

    private void OnClickButton(LineOption option)
    {
        SetButtonToFront(option);
        buttons.ForEach(static button => button.ChangeToUnchosen());
        onSelected?.Invoke(option);
    }
}
