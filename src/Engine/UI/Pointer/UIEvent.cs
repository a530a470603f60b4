using System.Reflection;

namespace Fablet.Engine;

/// <summary>A method of a component with constant arguments, as templates bind it to an event.</summary>
public sealed class MethodBinding
{
    [Field] private Component? target;
    [Field] private string method = "";
    [Field] private object?[] arguments = [];
    private MethodInvoker? invoker;

    private MethodBinding() { }

    /// <param name="arguments">As many as the method has parameters, in their types.</param>
    public MethodBinding(Component target, string method, params object?[] arguments)
    {
        this.target = target;
        this.method = method;
        this.arguments = arguments;
    }

    /// <summary>Nothing happens once the target is gone; what the method throws reaches the caller.</summary>
    public void Invoke()
    {
        if (!target.Alive())
            return;
        invoker ??= MethodInvoker.Create(Find(target.GetType(), method, arguments.Length)
            ?? throw new MissingMethodException($"{target.GetType()} has no method {method} with {arguments.Length} parameters, to which {target} is bound."));
        invoker.Invoke(target, arguments.AsSpan());
    }

    /// <summary>Public or not, own or inherited.</summary>
    public static MethodInfo? Find(Type type, string method, int parameterCount)
    {
        for (var at = type; at is not null; at = at.BaseType)
            foreach (var found in at.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (found.Name == method && found.GetParameters().Length == parameterCount)
                    return found;
        return null;
    }
}

/// <summary>
/// What a widget tells. Listeners bound in the template come first and always stay; those added in code follow in their order.
/// An exception in one is logged, and the next is called.
/// </summary>
public sealed class UIEvent
{
    [Field] private List<MethodBinding> bindings = [];
    private Action[] listeners = [];

    public bool IsHeard => bindings.Count + listeners.Length > 0;

    public void Bind(MethodBinding binding) => bindings.Add(binding);

    public void AddListener(Action listener) => listeners = [.. listeners, listener];

    public void RemoveListener(Action listener)
    {
        var index = Array.IndexOf(listeners, listener);
        if (index >= 0)
            listeners = [.. listeners[..index], .. listeners[(index + 1)..]];
    }

    /// <summary>Of those added in code.</summary>
    public void RemoveAllListeners() => listeners = [];

    public void Invoke()
    {
        InvokeBindings(bindings);
        foreach (var listener in listeners)
            try { listener(); }
            catch (Exception exception) { Log.Exception(exception, listener.Target as EngineObject); }
    }

    internal static void InvokeBindings(List<MethodBinding> bindings)
    {
        foreach (var binding in bindings)
            try { binding.Invoke(); }
            catch (Exception exception) { Log.Exception(exception); }
    }
}

/// <summary>As <see cref="UIEvent"/>, with the new value for the listeners added in code; bound methods get their constant arguments.</summary>
public sealed class UIEvent<T>
{
    [Field] private List<MethodBinding> bindings = [];
    private Action<T>[] listeners = [];

    public bool IsHeard => bindings.Count + listeners.Length > 0;

    public void Bind(MethodBinding binding) => bindings.Add(binding);

    public void AddListener(Action<T> listener) => listeners = [.. listeners, listener];

    public void RemoveListener(Action<T> listener)
    {
        var index = Array.IndexOf(listeners, listener);
        if (index >= 0)
            listeners = [.. listeners[..index], .. listeners[(index + 1)..]];
    }

    /// <summary>Of those added in code.</summary>
    public void RemoveAllListeners() => listeners = [];

    public void Invoke(T value)
    {
        UIEvent.InvokeBindings(bindings);
        foreach (var listener in listeners)
            try { listener(value); }
            catch (Exception exception) { Log.Exception(exception, listener.Target as EngineObject); }
    }
}
