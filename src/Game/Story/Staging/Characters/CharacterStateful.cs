using Quorvel;
using Quorvel.UserData;

/// <summary>A character that is animated as a whole; its emotions are states of its animator. Its look never changes.</summary>
public sealed class CharacterStateful : CharacterBase
{
    [Field] private Animator? _animator;
    [Field] private string _defaultState = "";

    /// <summary>Each is entered by the trigger of its name.</summary>
    [Field] private List<string> _states = [];

    public string CurrentState { get; private set; } = "";

    public override string CurEmotion => CurrentState;

    public override CharacterState State
    {
        get => CharacterState.None;
        set { }
    }

    public static CharacterStateful? CreateView(string charName, SceneObject? parent, string code)
    {
        if (ResourcesAsset.Load<CharacterStateful>(ResourcesRoute.StatefulCharacter(code, charName))?.Instantiate(parent) is not { } character)
            return null;
        character.Object.Name = $"Character ({charName})";
        character.CharName = charName;
        return character;
    }

    /// <summary>One more of the same.</summary>
    public static CharacterStateful? CreateView(CharacterStateful toClone, SceneObject? parent, string code) => CreateView(toClone.CharName, parent, code);

    public override AppearanceData? GetCharacterDataAsClosetData() => null;

    public override bool IsWearing(string clothes) => false;

    public override void ChangeEmotion(string? emotion) => ChangeState(emotion);

    public override void ChangeEmotionWithAnimation(string? emotion) => ChangeState(emotion);

    public void ChangeState(string? state, bool resetIfSame = false)
    {
        if (string.IsNullOrEmpty(state) || (state == CurrentState && !resetIfSame))
            return;
        if (!_states.Contains(state))
            LogUtil.Error($"[CharacterStateful] No state named `{state}`(ATTENTION: one state, one trigger!), please check animator setting! - {_animator?.Name}");
        CurrentState = state;
        _animator?.SetTrigger(state);
    }

    public override void ChangeLook(CharacterBase character) { }

    public override void ChangeRace(string? race) { }

    public override void ChangeHair(string? hair) { }

    public override void ChangeOutfit(string? outfit) { }

    public override void ChangeItem(string? item) { }

    public override void ChangeAccessories(IReadOnlyCollection<string> accessories) { }

    protected override void OnCreate()
    {
        if (_states.Count == 0 && _animator?.Clips is { } clips)
            _states.AddRange(clips.Triggers);
    }

    protected override void OnStart()
    {
        if (CurrentState.Length == 0)
            ChangeState(_defaultState);
    }
}
