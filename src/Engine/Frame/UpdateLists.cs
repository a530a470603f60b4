namespace Fablet.Engine;

/// <summary>The components that want a call each frame, in the order in which they were enabled.</summary>
internal static class UpdateLists
{
    private static readonly HookList<UpdateCall> Updates = new();
    private static readonly HookList<LateUpdateCall> LateUpdates = new();

    static UpdateLists() => GameLoop.OnReset(Reset);

    public static void Add(Component component)
    {
        if ((component.Hooks & HookFlags.Update) != 0)
            Updates.Add(component, ref component.UpdateSlot);
        if ((component.Hooks & HookFlags.LateUpdate) != 0)
            LateUpdates.Add(component, ref component.LateUpdateSlot);
    }

    public static void Remove(Component component)
    {
        Updates.Remove(ref component.UpdateSlot);
        LateUpdates.Remove(ref component.LateUpdateSlot);
    }

    public static void RunUpdates() => Updates.Run();

    public static void RunLateUpdates() => LateUpdates.Run();

    private static void Reset()
    {
        Updates.Clear();
        LateUpdates.Clear();
    }

    private interface ICall
    {
        static abstract void Run(Component component);
        static abstract ref int Slot(Component component);
    }

    private readonly struct UpdateCall : ICall
    {
        public static void Run(Component component) => component.OnUpdate();
        public static ref int Slot(Component component) => ref component.UpdateSlot;
    }

    private readonly struct LateUpdateCall : ICall
    {
        public static void Run(Component component) => component.OnLateUpdate();
        public static ref int Slot(Component component) => ref component.LateUpdateSlot;
    }

    private sealed class HookList<TCall> where TCall : struct, ICall
    {
        private Component?[] slots = new Component?[64];
        private int count, gaps;

        public void Add(Component component, ref int slot)
        {
            if (slot >= 0)
                return;
            if (count == slots.Length)
                Array.Resize(ref slots, count * 2);
            slot = count;
            slots[count++] = component;
        }

        public void Remove(ref int slot)
        {
            if (slot < 0)
                return;
            slots[slot] = null;
            slot = -1;
            gaps++;
        }

        /// <summary>Components that are added on the way wait for the next frame.</summary>
        public void Run()
        {
            if (gaps > 0)
                Compact();
            var end = count;
            var i = 0;
            while (i < end)
                try
                {
                    // One guard for the whole row: entering one for each component would double the price of an empty update.
                    for (; i < end; i++)
                        if (slots[i] is { } component)
                            TCall.Run(component);
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, slots[i]);
                    i++;
                }
        }

        public void Clear()
        {
            for (var i = 0; i < count; i++)
                if (slots[i] is { } component)
                    TCall.Slot(component) = -1;
            Array.Clear(slots);
            count = gaps = 0;
        }

        private void Compact()
        {
            var free = 0;
            for (var i = 0; i < count; i++)
                if (slots[i] is { } component)
                {
                    TCall.Slot(component) = free;
                    slots[free++] = component;
                }
            Array.Clear(slots, free, count - free);
            count = free;
            gaps = 0;
        }
    }
}
