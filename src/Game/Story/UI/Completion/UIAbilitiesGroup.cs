using Quorvel;
using Quorvel.UI;
using Quorvel.UIExtensions;

/// <summary>The story's special attributes on a radar. There is one for each number of them.</summary>
public sealed class UIAbilitiesGroup : Component
{
    [Field] private List<AbilitiesEffect> _AbilitiesEffects = [];

    public void Init(StoryConfig? storyConfig)
    {
        var abilities = storyConfig?.SpecialAttributes ?? [];
        Object.SetActive(abilities.Count > 0);
        if (abilities.Count == 0)
            return;
        foreach (var each in _AbilitiesEffects)
            each._Effect.Object.SetActive(false);
        var effect = FindTargetEffect(abilities.Count)._Effect;
        effect.Object.SetActive(true);
        effect.Init(abilities);
    }

    private AbilitiesEffect FindTargetEffect(int edgeCount)
    {
        if (_AbilitiesEffects.Find(each => each._edgeCount == edgeCount) is { } effect)
            return effect;
        LogUtil.Error("UIExploreView  AbilitiesEffect edgeCount not find!!");
        return _AbilitiesEffects[0];
    }

    public sealed class AbilitiesEffect
    {
        /// <summary>How many attributes it shows.</summary>
        [Field] public int _edgeCount;

        [Field] public UIAbilitiesEffect _Effect = null!;
    }
}

public sealed class UIAbilitiesEffect : Component
{
    /// <summary>One at each corner.</summary>
    [Field] private List<UICompletionAbility> _AbilityList = [];

    [Field] private DistributionPlotImage _PlotImage = null!;

    public void Init(IReadOnlyList<SpecialAttribute> abilities)
    {
        if (abilities.Count > _AbilityList.Count)
            LogUtil.Error("[UIAbilitiesGroup] Abilities is over {0}!!", _AbilityList.Count);
        var (director, values) = (StoryDirector.Instance, new float[_PlotImage.dimensionCount]);
        for (var i = 0; i < Math.Min(abilities.Count, _AbilityList.Count); i++)
        {
            var ability = abilities[i];
            var progress = director.SDM.TryGetAttributeValue(ability._attributeName, out var value) ? (int)value.LongValue : 0;
            // Beyond its frame the shape would lie on the names.
            if (i < values.Length)
                values[i] = Math.Clamp((float)progress / Math.Max(ability.MaxValue, 1), 0, 1);
            _AbilityList[i].Init(ResourcesAsset.Load<Sprite>(ResourcesRoute.AttributeIconSprite(director.StoryCode, ability._icon)), ability._attributeName, progress);
        }
        // The smallest radar has three corners.
        foreach (var corner in _AbilityList.Skip(abilities.Count))
            corner.Object.SetActive(false);
        _PlotImage.dimensionValues = values;
    }
}

public sealed class UICompletionAbility : Component
{
    [Field] private Image Icon = null!;
    [Field] private UITextLocalization NameText = null!, ProgressText = null!;

    public void Init(Sprite? icon, string name, int progress)
    {
        Object.SetActive(true);
        Icon.Sprite = icon;
        NameText.ShowWords(name);
        ProgressText.ShowWords(progress.ToString());
    }
}
