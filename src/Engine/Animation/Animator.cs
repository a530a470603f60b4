namespace Fablet.Engine;

/// <summary>
/// Plays the named states of its clips on this object and those below. The default state starts whenever the object becomes active;
/// orders to an inactive one are harmless. Events come in later frames than the order that led to them, and an animator at rest costs nothing.
/// <para>
/// A view on the same object lives by two of them: the end of the first state calls its <c>PostShow</c> and the end of "out" its
/// <c>PostClose</c>. Where the clips don't say so, or lack the state, that happens all the same.
/// </para>
/// </summary>
public sealed class Animator : Component
{
    private const string OutState = "out";
    private static readonly MethodCall PostShow = new(nameof(PostShow), []), PostClose = new(nameof(PostClose), []);
    private static readonly List<Animator> Awake = [];

    private readonly Dictionary<string, int> parameters = [];
    private readonly HashSet<string> triggers = [];
    private readonly List<ClipPlayer> players = [];
    private readonly HashSet<string> reported = [];
    private readonly Action<AnimationEvent> call;
    private AnimationClips? clips;
    private MethodCall? owed;
    private ClipPlayer? owedBy;
    private int owedByEntry, owedInFrame;
    private bool isAwake, isListed, hasNewParameters;

    /// <summary>The object has just come: the state that its parameters lead to is there as if it had been the default one.</summary>
    private bool isNew;

    static Animator() => GameLoop.OnReset(Reset);

    public Animator() => call = Call;

    /// <summary>Can be exchanged while it plays: the new default state begins.</summary>
    [Field("clips")]
    public AnimationClips? Clips
    {
        get => clips;
        set
        {
            if (clips == value)
                return;
            clips = value;
            foreach (var player in players)
                player.Release();
            players.Clear();
            if (IsRunning)
                Begin();
        }
    }

    /// <summary>Of the first layer; empty before the first state and where there is none.</summary>
    public string CurrentState => GetState(0);

    /// <summary>The state was played to its end and nothing followed.</summary>
    public bool HasEnded => players.Count == 0 || players[0].Clip is null || players[0].IsAtEnd;

    /// <summary>The state that this layer plays; empty before its first state and where there is no such layer.</summary>
    public string GetState(int layer) => players.ElementAtOrDefault(layer)?.Clip?.Name ?? "";

    /// <summary>Seconds; 0 when there is no such clip.</summary>
    public float GetClipLength(string name) => clips?.Find(name)?.Duration ?? 0;

    /// <summary>Starts the state at once, from its beginning also when it plays already.</summary>
    /// <param name="layer">-1: the first one that has it.</param>
    /// <param name="startTime">0…1 of the state.</param>
    public void Play(string state, int layer = -1, float startTime = 0) => Enter(state, layer, startTime, _ => 0);

    /// <summary>Goes over from the present picture to the state in so many seconds.</summary>
    public void CrossFade(string state, float seconds, int layer = -1) => Enter(state, layer, 0, _ => seconds);

    /// <param name="part">Of the length of the state that plays now.</param>
    public void CrossFadeByPart(string state, float part, int layer = -1) =>
        Enter(state, layer, 0, player => part * (player.Clip?.Duration ?? 0));

    public int GetInt(string parameter) => parameters.GetValueOrDefault(parameter);

    public void SetInt(string parameter, int value)
    {
        if (GetInt(parameter) == value)
            return;
        parameters[parameter] = value;
        Reconsider();
    }

    public void SetBool(string parameter, bool value) => SetInt(parameter, value ? 1 : 0);

    /// <summary>The trigger waits for a state from which it leads to another, and is used up when it does. Lost when the object is inactive.</summary>
    public void SetTrigger(string trigger)
    {
        if (CanRun() && triggers.Add(trigger))
            Reconsider();
    }

    protected internal override void OnEnable() => Begin();

    protected internal override void OnDisable()
    {
        triggers.Clear();
        isAwake = false;
        CloseUnseen();
    }

    internal static void RunAll()
    {
        // Animators that wake on the way wait for the next frame.
        var end = Awake.Count;
        for (var i = 0; i < end; i++)
            if (Awake[i].isAwake && !Awake[i].IsDestroyed)
                Awake[i].Run();
        Awake.RemoveAll(static animator => !(animator.isListed = animator.isAwake));
    }

    private static void Reset() => Awake.Clear();

    /// <summary>While its object is being activated, other components may have orders before its own turn has come.</summary>
    private bool CanRun()
    {
        if (!IsRunning && ActiveAndEnabled)
            Lifecycle.Enable(this);
        return IsRunning;
    }

    private void Begin()
    {
        if (players.Count == 0 && clips is not null)
            foreach (var layer in clips.Layers)
                players.Add(new ClipPlayer(Object, layer));
        foreach (var player in players)
            if (player.Layer.Default is { } first)
                player.Enter(first, isFirst: true);
            else
                player.Release();
        Owe(PostShow, players.Count > 0 ? players[0] : null);
        (hasNewParameters, isNew) = (parameters.Count > 0, true);
        Wake();
    }

    private void Enter(string state, int layer, float startTime, Func<ClipPlayer, float> fade)
    {
        if (!CanRun())
        {
            if (state == OutState)
            {
                Owe(PostClose, null);
                CloseUnseen();
            }
            return;
        }

        Wake();
        // This order settles what parameters set before it would have led to.
        hasNewParameters = false;
        for (var i = 0; i < players.Count; i++)
            if ((layer < 0 || layer == i) && players[i].Layer.Find(state) is { } clip)
            {
                Enter(players[i], clip, startTime, fade(players[i]));
                return;
            }
        if (state == OutState)
            Owe(PostClose, null);
        // Views may do without moving when another one covers them.
        else if (state is not ("pause" or "resume") && reported.Add(state))
            Log.Warning($"[Animator] {Object} has no state \"{state}\".", this);
    }

    private void Enter(ClipPlayer player, AnimationClip clip, float startTime, float fade, bool isFirst = false)
    {
        player.Enter(clip, startTime * clip.Duration, fade, isFirst);
        if (clip.Name == OutState)
            Owe(PostClose, player);
        else if (owedBy == player && owed == PostClose)
            owed = null;
    }

    private void Run()
    {
        for (var i = 0; i < players.Count; i++)
        {
            var player = players[i];
            var hasEnded = player.Advance(Time.Delta, call);
            var entry = player.Entries;
            if (owedBy == player && (hasEnded || entry != owedByEntry))
                Settle();
            // A call may have closed the view or exchanged the clips.
            if (!IsRunning || IsDestroyed || i >= players.Count || players[i] != player)
                return;
            if (hasEnded && player.Entries == entry && player.Clip?.Next is { } next && player.Layer.Find(next) is { } following)
                Enter(player, following, 0, 0);
        }
        if (owedBy is null)
            Settle();
        if (!IsRunning || IsDestroyed)
            return;

        var isResting = true;
        foreach (var player in players)
        {
            TakeTransition(player, hasNewParameters);
            isResting &= player.IsResting;
        }
        hasNewParameters = isNew = false;
        isAwake = !isResting || owed is not null;
    }

    private void TakeTransition(ClipPlayer player, bool isNews)
    {
        foreach (var transition in player.Layer.Transitions)
        {
            if (transition.From is null ? !isNews : transition.From != player.Clip?.Name)
                continue;
            var isTriggered = false;
            var holds = true;
            foreach (var condition in transition.Conditions)
                if (condition.Kind == ConditionKind.Trigger)
                    holds &= isTriggered = triggers.Contains(condition.Parameter);
                else
                    holds &= condition.Holds(GetInt(condition.Parameter));
            if (!holds || (!isTriggered && transition.To == player.Clip?.Name) || player.Layer.Find(transition.To) is not { } clip)
                continue;
            foreach (var condition in transition.Conditions)
                triggers.Remove(condition.Parameter);
            Enter(player, clip, 0, transition.FadeSeconds, isNew && !isTriggered);
            return;
        }
    }

    private void Reconsider()
    {
        hasNewParameters = true;
        if (IsRunning)
            Wake();
    }

    private void Wake()
    {
        isAwake = true;
        if (isListed)
            return;
        isListed = true;
        Awake.Add(this);
    }

    /// <summary>The view waits for this call: it comes at the end of the present state, or in the next frame if there is none.</summary>
    private void Owe(MethodCall due, ClipPlayer? by)
    {
        owed = due;
        owedInFrame = Time.FrameCount;
        owedBy = by?.Clip is null ? null : by;
        owedByEntry = by?.Entries ?? 0;
    }

    private void Settle()
    {
        if (owed is not { } due || owedInFrame == Time.FrameCount || !this.Alive())
            return;
        owed = null;
        Invoke(due, lookAbove: false);
    }

    /// <summary>Something above the view was switched off while it goes out: nobody would see the rest, but the view still has to go.</summary>
    private void CloseUnseen()
    {
        if (owed != PostClose || IsDestroyed || !Object.ActiveSelf)
            return;
        MainThread.Post(() =>
        {
            if (owed == PostClose && this.Alive() && !IsRunning)
                Settle();
        });
    }

    private void Call(AnimationEvent item)
    {
        if (item.Call.Method == owed?.Method)
            owed = null;
        if (!Invoke(item.Call, lookAbove: true) && reported.Add(item.Call.Method))
            Log.Warning($"[Animator] Nothing on or above {Object} can take the event {item.Call}.", this);
    }

    private bool Invoke(MethodCall due, bool lookAbove)
    {
        try
        {
            var binding = due.Bind(Object, lookAbove);
            binding?.Invoke();
            return binding is not null;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
            return true;
        }
    }
}
