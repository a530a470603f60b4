namespace Fablet.Engine;

/// <summary>Plays the states of one layer for one animator.</summary>
internal sealed class ClipPlayer(SceneObject root, AnimationLayer layer)
{
    private const double Tolerance = 1e-4;
    private readonly Dictionary<(SceneObject, AnimatedKind, string), AnimatedProperty> properties = [];
    private readonly List<(AnimationTrack Track, AnimatedProperty Property)> playing = [];
    private readonly List<AnimatedProperty> leaving = [];
    private readonly HashSet<AnimationTrack> reported = [];
    private int enteredInFrame;
    private bool isFresh, isFirst, waitsForPlayer;
    private float fadeSeconds, faded;

    public AnimationLayer Layer => layer;

    public AnimationClip? Clip { get; private set; }

    /// <summary>Seconds into the state; looping states start over.</summary>
    public double Time { get; private set; }

    /// <summary>Counts the states entered: callbacks may enter another one, or the same again.</summary>
    public int Entries { get; private set; }

    /// <summary>Nothing moves any more until another state is entered.</summary>
    public bool IsResting => Clip is null || (IsAtEnd && fadeSeconds == 0);

    public bool IsAtEnd { get; private set; }

    /// <summary>Shows the state's first picture at once; time and events go on in later frames.</summary>
    /// <param name="isFirst">The object has just come: nobody has seen anything from which the state could go on.</param>
    public void Enter(AnimationClip clip, double time = 0, float fade = 0, bool isFirst = false)
    {
        Entries++;
        this.isFirst = isFirst;
        Clip = clip;
        Time = Math.Clamp(time, 0, clip.Duration);
        IsAtEnd = false;
        isFresh = Time == 0;
        waitsForPlayer = false;
        enteredInFrame = Engine.Time.FrameCount;
        (fadeSeconds, faded) = (fade, 0);

        leaving.Clear();
        foreach (var (key, property) in properties)
            if (!property.Target.Alive())
                properties.Remove(key);
            else if (property.IsTakenStill())
                leaving.Add(property);
        playing.Clear();
        foreach (var track in clip.Tracks)
            if (Find(track) is { } property)
            {
                property.Take();
                leaving.Remove(property);
                playing.Add((track, property));
            }
        foreach (var property in leaving)
            property.BeginFade();
        Show();
    }

    /// <summary>Everything as it was before the first state.</summary>
    public void Release()
    {
        foreach (var property in properties.Values)
            if (property.IsTakenStill())
                property.GiveBack();
        playing.Clear();
        leaving.Clear();
        Clip = null;
    }

    /// <summary>Moves on, calls what is due and says whether the state came to the end of a pass.</summary>
    public bool Advance(double seconds, Action<AnimationEvent> call)
    {
        if (Clip is not { } clip || IsResting || enteredInFrame == Engine.Time.FrameCount)
            return false;
        if (waitsForPlayer && Input.IsIdleIn(clip.Duration))
            return false;
        waitsForPlayer = false;
        if (fadeSeconds > 0 && (faded += (float)seconds) >= fadeSeconds)
            fadeSeconds = 0;
        if (IsAtEnd)
        {
            Show();
            return false;
        }

        var from = isFresh ? -1 : Time;
        var until = Time + seconds;
        var hasEnded = until >= clip.Duration - Tolerance;
        var isLooping = clip.IsLooping && clip.Duration > Tolerance;
        isFresh = false;
        IsAtEnd = hasEnded && !isLooping;
        if (IsAtEnd)
            until = clip.Duration;
        waitsForPlayer = hasEnded && isLooping && Input.IsIdleIn(clip.Duration);
        if (waitsForPlayer)
            Time = 0;
        else
            Time = hasEnded && isLooping ? Math.Max(0, until - clip.Duration * Math.Floor((until + Tolerance) / clip.Duration)) : until;
        Show();

        var entry = Entries;
        // A long frame may hold the end of one pass and the start of the next.
        var lastPass = isLooping ? until : 0;
        for (var pass = 0.0; pass <= lastPass + Tolerance; pass += clip.Duration)
        {
            foreach (var item in clip.Events)
                if (pass + item.Time is var time && time > from + Tolerance && time <= until + Tolerance && Entries == entry)
                    call(item);
            if (!isLooping)
                break;
        }
        return hasEnded && Entries == entry;
    }

    private void Show()
    {
        var part = fadeSeconds > 0 ? faded / fadeSeconds : 1;
        // An object that this switches on may order another state.
        var entry = Entries;
        for (var i = 0; i < playing.Count && Entries == entry; i++)
        {
            var (track, property) = playing[i];
            property.Show(AnimatedValue.Mix(property.FadeFrom, track.At(Time, isFirst ? null : property.FadeFrom), part, property.Kind));
        }
        for (var i = 0; i < leaving.Count && Entries == entry; i++)
            if (part < 1)
                leaving[i].Show(AnimatedValue.Mix(leaving[i].FadeFrom, leaving[i].Usual, part, leaving[i].Kind));
            else
                leaving[i].GiveBack();
        if (part >= 1 && Entries == entry)
            leaving.Clear();
    }

    private AnimatedProperty? Find(AnimationTrack track)
    {
        var target = track.Target.Length == 0 ? root : root.Find(track.Target) ?? root.FindDeep(track.Target);
        if (target is null)
        {
            Report(track, "there is no such object below it");
            return null;
        }
        if (properties.TryGetValue((target, track.Kind, track.Field), out var property))
            return property;
        property = track.Kind == AnimatedKind.Field ? AnimatedProperty.OfField(target, track.Field) : AnimatedProperty.Of(target, track.Kind);
        if (property is null)
            Report(track, "the object has nothing of that kind");
        else
            properties.Add((target, track.Kind, track.Field), property);
        return property;
    }

    private void Report(AnimationTrack track, string reason)
    {
        if (reported.Add(track))
            Log.Warning($"[Animator] {root} can't move {(track.Field.Length > 0 ? track.Field : track.Kind)} of \"{track.Target}\" in \"{Clip?.Name}\": {reason}.", root);
    }
}
