namespace Fablet.Engine;

/// <summary>Of its active toggles at most one is on.</summary>
public sealed class ToggleGroup : Component
{
    internal readonly List<Toggle> Members = [];

    /// <summary>True: tapping the one that is on switches it off. False: one stays on.</summary>
    [Field("allowNone")]
    public bool AllowNone { get; set; }

    public Toggle? Selected => Members.Find(static toggle => toggle.IsOn);

    /// <summary>It is the last one on, and one has to be.</summary>
    internal bool Keeps(Toggle toggle) =>
        !AllowNone && Enabled && Members.Contains(toggle) && !Members.Exists(other => other != toggle && other.IsOn);

    internal void SwitchOffOthers(Toggle chosen)
    {
        if (!Enabled)
            return;
        foreach (var toggle in Members.ToArray())
            if (toggle != chosen)
                toggle.Set(false, tellsListeners: true);
    }
}
