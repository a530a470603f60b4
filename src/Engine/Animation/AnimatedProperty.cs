using System.Numerics;

namespace Fablet.Engine;

/// <summary>What a track can move. Clips write the names with a small first letter.</summary>
public enum AnimatedKind
{
    /// <summary>Anchored for parts of the interface, else local; two numbers.</summary>
    Position,
    X,
    Y,

    /// <summary>Away from wherever the object stands: for clips that many views share. Two numbers.</summary>
    Shift,
    ShiftX,
    ShiftY,

    /// <summary>One number for both axes.</summary>
    Scale,
    ScaleX,
    ScaleY,

    /// <summary>Degrees, counter-clockwise.</summary>
    Angle,

    /// <summary>In the interface that of the whole part, on top of each widget's own.</summary>
    Alpha,
    Color,
    Size,
    Width,
    Height,

    /// <summary>How much of an image shows, 0…1.</summary>
    Fill,
    Active,
    Sprite,

    /// <summary>A number, flag, pair or colour that a component of the object lets templates set. Clips name both, as in "SceneCameraProxy.size".</summary>
    Field,
}

/// <summary>One property of one object, with what it was before an animator took it.</summary>
internal sealed class AnimatedProperty
{
    private readonly Func<AnimatedValue> get;
    private readonly Action<AnimatedValue> set;
    private bool isTaken;

    private AnimatedProperty(SceneObject target, AnimatedKind kind, Func<AnimatedValue> get, Action<AnimatedValue> set)
    {
        (Target, Kind) = (target, kind);
        (this.get, this.set) = (get, set);
    }

    public SceneObject Target { get; }

    public AnimatedKind Kind { get; }

    /// <summary>Put back when a state begins that leaves it alone.</summary>
    public AnimatedValue Usual { get; private set; }

    public AnimatedValue Shown { get; private set; }

    public AnimatedValue FadeFrom { get; private set; }

    /// <summary>For properties of one number: the value itself, whoever set it.</summary>
    public float Number
    {
        get => get().Numbers.X;
        set => set(One(value));
    }

    /// <summary>Null when the object has no such component, or the field holds something else.</summary>
    /// <param name="field">Class and field.</param>
    public static AnimatedProperty? OfField(SceneObject target, string field)
    {
        var dot = field.IndexOf('.');
        var component = target.Components.FirstOrDefault(component => component.GetType().Name.AsSpan().SequenceEqual(field.AsSpan(0, dot)));
        if (component is null || FieldPlan.Of(component.GetType()).Find(field[(dot + 1)..]) is not { } member)
            return null;
        Func<AnimatedValue, object>? write =
            member.Type == typeof(float) ? static v => v.Numbers.X
            : member.Type == typeof(int) ? static v => (int)MathF.Round(v.Numbers.X)
            : member.Type == typeof(bool) ? static v => v.Numbers.X > 0.5f
            : member.Type == typeof(Vector2) ? static v => Pair(v)
            : member.Type == typeof(Color) ? static v => Tint(v)
            : null;
        return write is null ? null : new AnimatedProperty(target, AnimatedKind.Field, () => Read(member.Get(component)!), v => member.Set(component, write(v)));

        static AnimatedValue Read(object value) => value switch
        {
            bool flag => One(flag ? 1 : 0),
            int number => One(number),
            Vector2 pair => Two(pair),
            Color color => Four(color),
            _ => One((float)value),
        };
    }

    /// <summary>Null when the object has nothing of that kind.</summary>
    public static AnimatedProperty? Of(SceneObject target, AnimatedKind kind)
    {
        switch (kind)
        {
            case AnimatedKind.Position:
                return Make(() => Two(Place(target)), v => SetPlace(target, Pair(v)));
            case AnimatedKind.X:
                return Make(() => One(Place(target).X), v => SetPlace(target, Place(target) with { X = v.Numbers.X }));
            case AnimatedKind.Y:
                return Make(() => One(Place(target).Y), v => SetPlace(target, Place(target) with { Y = v.Numbers.X }));
            case AnimatedKind.Shift when target.BoxOrNull is { } rect:
                return Make(() => Two(rect.Shift), v => rect.Shift = Pair(v));
            case AnimatedKind.ShiftX when target.BoxOrNull is { } rect:
                return Make(() => One(rect.Shift.X), v => rect.Shift = rect.Shift with { X = v.Numbers.X });
            case AnimatedKind.ShiftY when target.BoxOrNull is { } rect:
                return Make(() => One(rect.Shift.Y), v => rect.Shift = rect.Shift with { Y = v.Numbers.X });
            case AnimatedKind.Shift or AnimatedKind.ShiftX or AnimatedKind.ShiftY:
                var shift = new Shift(target);
                return kind switch
                {
                    AnimatedKind.Shift => Make(() => Two(shift.Value), v => shift.Value = Pair(v)),
                    AnimatedKind.ShiftX => Make(() => One(shift.Value.X), v => shift.Value = shift.Value with { X = v.Numbers.X }),
                    _ => Make(() => One(shift.Value.Y), v => shift.Value = shift.Value with { Y = v.Numbers.X }),
                };
            case AnimatedKind.Scale:
                return Make(() => One(target.LocalScale.Y), v => target.LocalScale = new Vector2(v.Numbers.X));
            case AnimatedKind.ScaleX:
                return Make(() => One(target.LocalScale.X), v => target.LocalScale = target.LocalScale with { X = v.Numbers.X });
            case AnimatedKind.ScaleY:
                return Make(() => One(target.LocalScale.Y), v => target.LocalScale = target.LocalScale with { Y = v.Numbers.X });
            case AnimatedKind.Angle:
                return Make(() => One(target.LocalAngle), v => target.LocalAngle = v.Numbers.X);
            case AnimatedKind.Alpha when target.Get<Renderer>() is { } renderer:
                return Make(() => One(renderer.Alpha), v => renderer.Alpha = v.Numbers.X);
            case AnimatedKind.Alpha when target.BoxOrNull is not null:
                var group = target.GetOrAdd<CanvasGroup>();
                return Make(() => One(group.Alpha), v => group.Alpha = v.Numbers.X);
            case AnimatedKind.Color when target.Get<Graphic>() is { } graphic:
                return Make(() => Four(graphic.Color), v => graphic.Color = Tint(v));
            case AnimatedKind.Color when target.Get<Renderer>() is { } renderer:
                return Make(() => Four(renderer.Color), v => renderer.Color = Tint(v));
            case AnimatedKind.Size when target.BoxOrNull is { } rect:
                return Make(() => Two(rect.Size), v => rect.Size = Pair(v));
            case AnimatedKind.Width when target.BoxOrNull is { } rect:
                return Make(() => One(rect.Width), v => rect.Width = v.Numbers.X);
            case AnimatedKind.Height when target.BoxOrNull is { } rect:
                return Make(() => One(rect.Height), v => rect.Height = v.Numbers.X);
            case AnimatedKind.Fill when target.Get<Image>() is { } image:
                return Make(() => One(image.FillAmount), v => image.FillAmount = v.Numbers.X);
            case AnimatedKind.Active:
                return Make(() => One(target.ActiveSelf ? 1 : 0), v => target.SetActive(v.Numbers.X != 0));
            case AnimatedKind.Sprite when target.Get<Image>() is { } image:
                return Make(() => new AnimatedValue(default, image.Sprite), v => image.Sprite = v.Sprite);
            case AnimatedKind.Sprite when target.Get<SpriteRenderer>() is { } renderer:
                return Make(() => new AnimatedValue(default, renderer.Sprite), v => renderer.Sprite = v.Sprite);
            default:
                return null;
        }

        AnimatedProperty Make(Func<AnimatedValue> get, Action<AnimatedValue> set) => new(target, kind, get, set);
    }

    /// <summary>From now on the animator's, until it is given back.</summary>
    public void Take()
    {
        if (!isTaken)
            Usual = Shown = get();
        isTaken = true;
        FadeFrom = Shown;
    }

    /// <summary>What the game has set since the last picture is the game's again, and stays.</summary>
    public bool IsTakenStill()
    {
        if (isTaken && get() is var now && (now.Sprite != Shown.Sprite || Vector4.DistanceSquared(now.Numbers, Shown.Numbers) > 1e-5f))
            isTaken = false;
        return isTaken;
    }

    public void GiveBack()
    {
        Show(Usual);
        isTaken = false;
    }

    public void BeginFade() => FadeFrom = Shown;

    public void Show(AnimatedValue value)
    {
        Shown = value;
        if (Target.Alive())
            set(value);
    }

    private static Vector2 Place(SceneObject target) =>
        target.BoxOrNull is { } rect ? rect.AnchoredPosition : new Vector2(target.LocalPosition.X, target.LocalPosition.Y);

    private static void SetPlace(SceneObject target, Vector2 value)
    {
        if (target.BoxOrNull is { } rect)
            rect.AnchoredPosition = value;
        else
            target.LocalPosition = new Vector3(value, target.LocalPosition.Z);
    }

    private static AnimatedValue One(float value) => new(new Vector4(value, 0, 0, 0));

    private static AnimatedValue Two(Vector2 value) => new(new Vector4(value, 0, 0));

    private static AnimatedValue Four(Color value) => new(new Vector4(value.R, value.G, value.B, value.A));

    private static Vector2 Pair(AnimatedValue value) => new(value.Numbers.X, value.Numbers.Y);

    private static Color Tint(AnimatedValue value) => new(value.Numbers.X, value.Numbers.Y, value.Numbers.Z, value.Numbers.W);

    private sealed class Shift(SceneObject target)
    {
        private Vector2 home = Place(target), shown = Place(target), value;

        public Vector2 Value
        {
            get => value;
            set
            {
                // The game may have moved it meanwhile, on either axis.
                var place = Place(target);
                for (var axis = 0; axis < 2; axis++)
                    if (MathF.Abs(place[axis] - shown[axis]) > 1e-3f)
                        home[axis] = place[axis];
                this.value = value;
                SetPlace(target, shown = home + value);
            }
        }
    }
}
