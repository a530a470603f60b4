namespace Quorvel;

/// <summary>What a window manager knows of a view. The record itself is its identity, never the name.</summary>
/// <param name="pause">Called when another view opens on top; may be missing.</param>
/// <param name="resume">Called when the view above has closed; may be missing.</param>
public sealed class WindowInfo(string name, Action show, Action close, Action? pause = null, Action? resume = null)
{
    public string Name { get; } = name;

    public Action Show { get; } = show;

    public Action Close { get; } = close;

    public Action? Pause { get; } = pause;

    public Action? Resume { get; } = resume;
}

/// <summary>A manager has just shown a view.</summary>
public sealed class OpenViewEvent : TamberGameEvent;

/// <summary>The last open view of a manager has closed and none waits.</summary>
public sealed class ClearAllViewEvent : TamberGameEvent;
