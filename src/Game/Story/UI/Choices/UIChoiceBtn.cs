using Quorvel;

/// <summary>One button of a question.</summary>
public class UIChoiceBtn : Component
{
    [Field] private Button? button;

    protected UIMainChoiceBase _uiMainChoice = null!;
    protected int _index;

    public Button Button => button ??= Get<Button>()!;

    /// <summary>Replaces what a tap did before.</summary>
    public virtual void SetButtonAction(Action call)
    {
        Button.Clicked.RemoveAllListeners();
        Button.Clicked.AddListener(() =>
        {
            TamberEventManager.Raise(new ClickScreenEvent());
            call();
        });
    }

    /// <param name="i">The option's place in the choice.</param>
    public virtual void Init(UIMainChoiceBase uiMainChoice, int i) => (_uiMainChoice, _index) = (uiMainChoice, i);

    /// <summary>Only what the option says.</summary>
    public virtual void Init(LineOption option) { }
}
