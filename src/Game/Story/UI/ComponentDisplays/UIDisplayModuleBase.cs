using Quorvel;
using Quorvel.Spine;

/// <summary>What a panel shows. It can follow the looks of two characters, and go on step by step.</summary>
public sealed class UIDisplayModuleBase : Component
{
    [Field] private ChangeByFaceType _changeType;

    /// <summary>The part that changes with the characters.</summary>
    [Field] private SceneObject? _changeRoot;

    /// <summary>Shows the step "AnimIndex".</summary>
    [Field] private Animator? _eventAnim;

    /// <summary>For pictures with a way out.</summary>
    [Field] private Animator? _anim;

    /// <summary>Scripts can leave the frame out.</summary>
    [Field] private SceneObject? _frame;

    private static CharacterDisplayManager Characters => StoryDisplayManager.Instance.CharManager;

    public enum ChangeByFaceType { None, Image, Anim, Spine }

    public void Init(LineComponentDisplaySetting setting)
    {
        Object.SetActive(false);
        if (setting.NeedChange())
            TryChangeByFace(setting);
        if (setting.Addition == "NoFrame")
            _frame?.SetActive(false);
    }

    public void Open() => Object.SetActive(true);

    public void Close() => _anim?.Play("out");

    /// <summary>For buttons and animations of the picture.</summary>
    public void OnEndExecute() => StoryDirector.Instance.ScriptInterpreter.EndExecute();

    /// <summary>For buttons and animations of the picture.</summary>
    public void HideAllChangeRootChildren()
    {
        foreach (var child in _changeRoot?.Children.ToArray() ?? [])
            child.SetActive(false);
    }

    protected override void OnEnable() => this.Listen<ComponentDisplayNextAnimEvent>(OnNextAnim);

    private void OnNextAnim(ComponentDisplayNextAnimEvent step) => _eventAnim?.SetInt("AnimIndex", step.ChangeIndex);

    private void TryChangeByFace(LineComponentDisplaySetting setting)
    {
        if (_changeRoot is not { } root || _changeType == ChangeByFaceType.None)
            return;
        foreach (var (name, slots) in new[] { (setting.Name, CharacterSlots.DefaultParam), (setting.SecondName, CharacterSlots.OtherParam) })
            if (!string.IsNullOrEmpty(name) && Characters.ContainsAppearanceData(name) && Characters.GetAppearanceData(name)?.CurFace is { } face)
            {
                if (_changeType == ChangeByFaceType.Spine)
                    SkeletonDresser.AdjustFace(root, name, slots, face, ANTLRUtility.ReadCrossType(setting.Params));
                else if (root.Find(name) is { } node)
                    foreach (var child in node.Children)
                        child.SetActive(child.Name == face);
            }
    }
}
