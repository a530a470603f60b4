/// <summary>"*AddEffect Scene_Rain 3 (Time 0.5)" and "*RemoveEffect Scene_Rain". The name tells where the effect plays.</summary>
public sealed class LineEffect : Line
{
    public CrossType EffectCrossType;

    public override LineType Type => LineType.Effect;

    /// <summary>"AddEffect" or "RemoveEffect".</summary>
    public string Command { get; set; } = "";

    /// <summary>The effect's asset.</summary>
    public string FixedEffectName { get; set; } = "";

    public string RawEffectName { get; set; } = "";

    /// <summary>Seconds; 0 = until it is removed.</summary>
    public float DurationForAutoDelete { get; set; }

    public float DurationForBlocking { get; set; }

    public StoryEffectType EffectType { get; set; } = StoryEffectType.None;

    /// <summary>Whose effect it is; empty for all but character effects.</summary>
    public string CharacterName { get; set; } = "";

    /// <summary>"Front" or "Back" of the character.</summary>
    public string? CharacterEffectPos { get; set; }

    public float FadeOutTime { get; set; }

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LeffectContext)node;
        if (statement.effect_params() is { } parameters)
            (FadeOutTime, EffectCrossType) = ANTLRUtility.ParseEffectKV(parameters.effect_kv());
        Command = statement.effect().GetText();
        SetName(statement.filename().GetText());
        if (statement.duration() is { } duration && ANTLRUtility.TryParseNumber(duration.GetText(), out var seconds))
            DurationForAutoDelete = seconds;
    }

    public string AssetPath(string storyCode) => AssetPath(storyCode, FixedEffectName, EffectType);

    public static string AssetPath(string storyCode, string effectName, StoryEffectType type) => type switch
    {
        StoryEffectType.Screen or StoryEffectType.FrontCharScreen => ResourcesRoute.StorySceneOrScreenVFX(storyCode, "Screen", effectName),
        StoryEffectType.Character => ResourcesRoute.StoryCharacterVFX(storyCode, effectName),
        _ => ResourcesRoute.StorySceneOrScreenVFX(storyCode, "Scene", effectName),
    };

    public bool IsAdd() => Command == CommandConstants.ADD_EFFECT;

    public bool IsRemove() => Command == CommandConstants.REMOVE_EFFECT;

    public override void Execute()
    {
        CompleteName();
        if (IsRemove())
            DisplayManager.RemoveEffect(this, EndExecute);
        else
            Add(DisplayManager.AddSceneEffect, DisplayManager.AddScreenEffect, DisplayManager.AddFrontCharScreenEffect, EndExecute);
    }

    /// <summary>However often an effect was added, it is there once. One with a duration is over by the time the reader is back.</summary>
    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        screen.Forget<LineEffect>(earlier => earlier.FixedEffectName == FixedEffectName);
        if (!IsAdd())
            return;
        if (CharacterName == "")
            screen.Clear();
        if (DurationForAutoDelete == 0)
            screen.Keep(this);
    }

    public override void PrepareResource()
    {
        if (!IsAdd())
            return;
        CompleteName();
        Add(DisplayManager.InstantAddSceneEffect, DisplayManager.InstantAddScreenEffect,
            DisplayManager.InstantAddFrontCharScreenEffect, null);
    }

    public override string ToString()
    {
        var parameters = new LineParamsFormatter();
        if (FadeOutTime > 0)
            parameters.Append(CommandConstants.TIME, $"{FadeOutTime}");
        if (EffectCrossType != CrossType.Empty)
            parameters.Append(CommandConstants.TYPE, EffectCrossType.ToString());
        var duration = DurationForAutoDelete > 0 ? " " + DurationForAutoDelete : "";
        return $"*{Command} {RawEffectName}{duration}{parameters.OutputUsingFormat("(", "|", ")")}";
    }

    /// <summary>"Scene_Fog", "Screen_Flash", "FrontChar-Screen_Rain", "Mary_Front_Glow"; anything else plays on the scene.</summary>
    public void SetName(string name)
    {
        FixedEffectName = RawEffectName = name;
        var words = name.Split('_');
        if (words.Length < 2 || words[0] == CommandConstants.SCENE)
        {
            EffectType = StoryEffectType.Scene;
        }
        else if (words[0] == CommandConstants.SCREEN)
        {
            EffectType = StoryEffectType.Screen;
        }
        else if (words[0] == CommandConstants.FRONT_CHAR_SCREEN)
        {
            EffectType = StoryEffectType.FrontCharScreen;
            FixedEffectName = RawEffectName.Split('-')[1];
        }
        else if (words[1] is CommandConstants.FRONT or CommandConstants.BACK)
        {
            EffectType = StoryEffectType.Character;
            (CharacterName, CharacterEffectPos) = (words[0], words[1]);
        }
        else
        {
            EffectType = StoryEffectType.Scene;
        }
    }

    /// <summary>Character effects may depend on what the reader has chosen until now.</summary>
    private void CompleteName()
    {
        if (EffectType == StoryEffectType.Character)
            FixedEffectName = ANTLRUtility.GetCharacterEffectName(RawEffectName, EffectCrossType, CharacterName);
    }

    private void Add(
        Action<LineEffect, Action?> toScene, Action<LineEffect, Action?> toScreen, Action<LineEffect, Action?> beforeCharacters,
        Action? onDone)
    {
        var add = EffectType switch
        {
            StoryEffectType.Screen => toScreen,
            StoryEffectType.FrontCharScreen => beforeCharacters,
            StoryEffectType.Character => DisplayManager.AddCharacterEffect,
            _ => toScene,
        };
        add(this, onDone);
    }
}
