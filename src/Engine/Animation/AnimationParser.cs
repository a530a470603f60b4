/*
 * Turns the XML of clips into layers, states, tracks and transitions. The public Parse methods
 * create one parser for each text, since it gathers the faults of that text; Read takes the root
 * as the first layer, and ReadLayer hands each child to ReadState or ReadTransition, with
 * ReadTrack below. The small readers at the end fetch single attributes. A mistake in the content
 * doesn't stop the reading: it goes to the shared list through Fault, and a stand-by value or
 * nothing takes its place. Only the shorter Parse turns the list into an exception.
 */
using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Fablet.Engine;

/// <summary>
/// Reads clips from their XML form:
/// <code>
/// &lt;clips&gt;
///   &lt;state name="in"&gt;
///     &lt;track target="Panel" property="alpha" from="0" to="1" duration="0.22" ease="Settle"/&gt;
///     &lt;track target="Panel" property="shiftY"&gt; &lt;key t="0" v="-24" ease="OutBack"/&gt; &lt;key t="0.22" v="0"/&gt; &lt;/track&gt;
///     &lt;event t="0.22" call="PostShow"/&gt;
///   &lt;/state&gt;
///   &lt;state name="idle" duration="1.6" loop="true"&gt; … &lt;/state&gt;
///   &lt;transition from="idle" to="out" when="!IsIn Step=2" trigger="leave" fade="0.1"/&gt;
/// &lt;/clips&gt;
/// </code>
/// A track from one value to another lasts as long as its state unless the track says otherwise. Without "from" it begins with what shows; in
/// the state with which the object comes (the default one, or where its parameters lead from there) it is there at once. A key's ease leads to
/// the next key. The first state is the default one unless another says default="true"; "out" never is by itself. States and transitions of
/// further layers stand in &lt;layer&gt; elements.
/// </summary>
public sealed class AnimationParser
{
    private readonly Func<string, Sprite?> findSprite;
    private readonly ViewStyles styles;
    private readonly List<string> faults = [];
    private readonly string source;

    /// <summary>
    /// Without a finder each sprite name leads to null, and no fault is noted for it.
    /// </summary>
    private AnimationParser(string source, Func<string, Sprite?>? findSprite, ViewStyles styles)
    {
        this.source = source;
        this.styles = styles;
        this.findSprite = findSprite ?? (static _ => null);
    }

    /// <param name="source">The file, for the messages.</param>
    /// <param name="findSprite">Loads the sprites that tracks name.</param>
    /// <exception cref="FormatException">With all faults of the file, each with its line.</exception>
    public static AnimationClips Parse(string xml, string source, Func<string, Sprite?>? findSprite = null)
    {
        // Works without styles, and one fault is enough to withhold the clips. The other overload
        // returns what it could read together with the faults.
        var clips = Parse(xml, source, findSprite, ViewStyles.None, out var faults);
        return faults.Count == 0 ? clips : throw new FormatException(string.Join('\n', faults));
    }

    /// <summary>What can't be read is left out.</summary>
    /// <param name="styles">Know the colours that tracks name.</param>
    public static AnimationClips Parse(string xml, string source, Func<string, Sprite?>? findSprite, ViewStyles styles, out IReadOnlyList<string> faults)
    {
        var parser = new AnimationParser(source, findSprite, styles);
        // The caller gets the very list that the parser fills, so it may be handed over before
        // reading begins.
        faults = parser.faults;
        var clips = new AnimationClips { Name = source };
        try
        {
            parser.Read(XDocument.Parse(xml, LoadOptions.SetLineInfo).Root!, clips);
        }
        catch (XmlException exception)
        {
            parser.faults.Add($"{source}:{exception.LineNumber}: {exception.Message}");
        }
        return clips;
    }

    private void Read(XElement root, AnimationClips clips)
    {
        // The root's own states come first even where a layer element stands above them in the
        // file. The order counts, because later layers win.
        clips.Layers.Add(ReadLayer(root));
        foreach (var element in root.Elements("layer"))
            clips.Layers.Add(ReadLayer(element));
    }

    private AnimationLayer ReadLayer(XElement element)
    {
        var layer = new AnimationLayer();
        foreach (var child in element.Elements())
            switch (child.Name.LocalName)
            {
                case "state":
                    var clip = ReadState(child);
                    // A second state of the same name is reported but still added; Find goes on
                    // returning the first.
                    if (layer.Find(clip.Name) is not null)
                        Fault(child, $"there is a state \"{clip.Name}\" already");
                    layer.Clips.Add(clip);
                    // The first state becomes the default unless it is called "out", and any later
                    // default="true" replaces it. With "out" first and no such flag, the layer has
                    // no default at all.
                    if (Flag(child, "default") || (layer.Clips.Count == 1 && clip.Name != "out"))
                        layer.Default = clip;
                    break;
                case "transition":
                    layer.Transitions.Add(ReadTransition(child));
                    break;
                // Layers directly below the root are passed over here, as Read takes them itself.
                // One inside another layer falls through to the fault.
                case "layer" when element.Parent is null:
                    break;
                default:
                    Fault(child, $"<{child.Name}> has no place here");
                    break;
            }

        // A second pass, because a state may name one that stands further down. It looks only at
        // direct children, so the from and to of tracks, which are values, aren't taken for names
        // of states.
        foreach (var child in element.Elements())
            foreach (var name in (ReadOnlySpan<string>)["next", "from", "to"])
                if (child.Attribute(name) is { } state && layer.Find(state.Value) is null)
                    Fault(child, $"there is no state \"{state.Value}\"");
        return layer;
    }

    private AnimationClip ReadState(XElement element)
    {
        Check(element, "name", "default", "duration", "loop", "next");
        var clip = new AnimationClip
        {
            Name = Text(element, "name"),
            IsLooping = Flag(element, "loop"),
            Next = element.Attribute("next")?.Value is { Length: > 0 } next ? next : null,
        };
        foreach (var child in element.Elements())
            switch (child.Name.LocalName)
            {
                case "track":
                    if (ReadTrack(child) is { } track)
                        clip.Tracks.Add(track);
                    break;
                case "event":
                    Check(child, "t", "call");
                    // An event whose call can't be read is reported and left out, while the rest
                    // of the state stays.
                    if (MethodCall.TryParse(Text(child, "call"), out var call))
                        clip.Events.Add(new AnimationEvent(Number(child, "t"), call));
                    else
                        Fault(child, "call wants a method such as PostShow or OnPicture(2)");
                    break;
                default:
                    Fault(child, $"<{child.Name}> has no place in a state");
                    break;
            }
        clip.Events.Sort(static (a, b) => a.Time.CompareTo(b.Time));

        // The latest moment at which anything happens, or 0 for an empty state. Taking the last
        // key is possible because ReadTrack never returns a track without keys.
        var end = clip.Tracks.Select(static track => track.Keys[^1].Time).Concat(clip.Events.Select(static item => item.Time)).DefaultIfEmpty().Max();
        // Without a duration the state lasts until that moment: a track to 0.22 and an event at
        // 0.3 give 0.3. A stated duration that is too short is reported and stretched, so that
        // nothing is cut off.
        clip.Duration = element.Attribute("duration") is null ? end : Number(element, "duration");
        if (end > clip.Duration)
        {
            Fault(element, $"something in \"{clip.Name}\" comes at {end.ToString(CultureInfo.InvariantCulture)} s, after its end");
            clip.Duration = end;
        }
        return clip;
    }

    /// <summary>
    /// Null when the property is unknown or no key comes out; ReadState then leaves the track out.
    /// Other faults keep it, with the values that could be read.
    /// </summary>
    private AnimationTrack? ReadTrack(XElement element)
    {
        Check(element, "target", "property", "from", "to", "delay", "duration", "ease");
        var (name, kind) = (Text(element, "property"), AnimatedKind.Field);
        var isField = name.Contains('.');
        // A dot marks the field of a component, whose name is kept as written. Anything else must
        // be one of the kinds, in upper or lower case; the bare word "field" is refused because it
        // names no component.
        if (!isField && (!Enum.TryParse(name, ignoreCase: true, out kind) || kind == AnimatedKind.Field))
        {
            Fault(element, $"\"{name}\" is no property that can be animated");
            return null;
        }
        var track = new AnimationTrack { Target = element.Attribute("target")?.Value ?? "", Kind = kind, Field = isField ? name : "" };
        // The track's ease also serves each key that has none of its own.
        var ease = Ease(element, Curve.Of(Easing.Default));
        foreach (var key in element.Elements())
        {
            Check(key, "t", "v", "ease");
            track.Keys.Add(new AnimationKey(Number(key, "t"), Value(key, "v", kind), Ease(key, ease)));
        }
        if (element.Attribute("to") is not null)
        {
            var start = element.Attribute("delay") is null ? 0 : Number(element, "delay");
            // The track's own duration counts from the delay: delay 0.1 and duration 0.22 end at
            // 0.32. The state's duration is a point in time instead, so in a state of 1.6 s the
            // same delay leaves 1.5 s. With neither, the value jumps at the start.
            var end = element.Attribute("duration") is not null ? start + Number(element, "duration")
                : element.Parent!.Attribute("duration") is not null ? Number(element.Parent, "duration")
                : start;
            // Without "from" the start can't be known here, so only the target becomes a key. The
            // Lead tells AnimationTrack.At when to set out from what shows.
            if (element.Attribute("from") is not null)
                track.Keys.Add(new AnimationKey(start, Value(element, "from", kind), ease));
            else
                track.Lead = (start, ease);
            track.Keys.Add(new AnimationKey(end, Value(element, "to", kind), ease));
        }
        // Both At and the search for the state's end read a key without asking whether there is
        // one.
        if (track.Keys.Count == 0)
        {
            Fault(element, "a track wants keys, or from and to");
            return null;
        }
        // Keys out of order are reported, not sorted. Equal times are allowed and make a jump,
        // since At takes the last key that is due.
        for (var i = 1; i < track.Keys.Count; i++)
            if (track.Keys[i].Time < track.Keys[i - 1].Time)
                Fault(element, "the keys are not in the order of time");
        return track;
    }

    private AnimationTransition ReadTransition(XElement element)
    {
        Check(element, "from", "to", "when", "trigger", "fade");
        var conditions = new List<AnimationCondition>();
        foreach (var trigger in Words(element, "trigger"))
            conditions.Add(new AnimationCondition(trigger, ConditionKind.Trigger, 0));
        foreach (var word in Words(element, "when"))
        {
            // The first sign splits the word: "Step=2" compares with 2, and "Step<-1" with -1.
            // Without a sign it is a flag, so "IsIn" means not 0 and "!IsIn" means 0. "Step<=2" is
            // a fault, as "=2" is no number. In the file itself "<" has to be escaped.
            var split = word.IndexOfAny(['=', '<', '>']);
            if (split < 0)
                conditions.Add(word[0] == '!'
                    ? new AnimationCondition(word[1..], ConditionKind.Equal, 0)
                    : new AnimationCondition(word, ConditionKind.NotEqual, 0));
            else if (int.TryParse(word.AsSpan(split + 1), CultureInfo.InvariantCulture, out var value))
                conditions.Add(new AnimationCondition(word[..split],
                    word[split] switch { '=' => ConditionKind.Equal, '<' => ConditionKind.Less, _ => ConditionKind.Greater }, value));
            else
                Fault(element, $"\"{word}\" is no condition such as IsIn, !IsIn or Step=2");
        }
        if (conditions.Count == 0)
            Fault(element, "a transition wants a condition or a trigger");
        // A missing "from" stays null, which stands for any state, and a missing fade is 0
        // seconds. A transition without conditions has been reported but is still returned.
        return new AnimationTransition(element.Attribute("from")?.Value, Text(element, "to"),
            element.Attribute("fade") is null ? 0 : Number(element, "fade"), conditions);
    }

    /// <summary>
    /// Packs the text into the numbers from X on, as the kind wants them. A text that doesn't fit
    /// is reported, and what couldn't be read stays 0.
    /// </summary>
    private AnimatedValue Value(XElement element, string attribute, AnimatedKind kind)
    {
        var text = Text(element, attribute);
        switch (kind)
        {
            case AnimatedKind.Sprite:
                return new AnimatedValue(default, text.Length > 0 ? findSprite(text) : null);
            case AnimatedKind.Active:
                return new AnimatedValue(new Vector4(Flag(element, attribute) ? 1 : 0, 0, 0, 0));
            // The type of the field isn't known here, so the text decides: first true or false,
            // then a colour, then one or two numbers.
            case AnimatedKind.Field when text is "true" or "false":
                return new AnimatedValue(new Vector4(text == "true" ? 1 : 0, 0, 0, 0));
            case AnimatedKind.Color or AnimatedKind.Field when Color.TryParse(styles.WithColorValues(text), out var color):
                return new AnimatedValue(new Vector4(color.R, color.G, color.B, color.A));
        }
        var wanted = kind is AnimatedKind.Position or AnimatedKind.Shift or AnimatedKind.Size ? 2 : 1;
        var numbers = default(Vector4);
        var words = text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        // A colour that gets this far couldn't be read, so numbers never count for it. The check
        // on the count also keeps the index below within the vector's four places.
        var isRight = kind == AnimatedKind.Field ? words.Length is 1 or 2 : words.Length == wanted && kind != AnimatedKind.Color;
        for (var i = 0; i < words.Length && isRight; i++)
        {
            isRight = float.TryParse(words[i], CultureInfo.InvariantCulture, out var number);
            numbers[i] = number;
        }
        if (!isRight)
            Fault(element, $"\"{text}\" is no value of {kind}");
        return new AnimatedValue(numbers);
    }

    /// <summary>
    /// A missing ease is no fault, an unreadable one is; both give the usual curve.
    /// </summary>
    private Curve Ease(XElement element, Curve usual)
    {
        if (element.Attribute("ease") is not { } text)
            return usual;
        if (Curve.TryParse(text.Value, out var curve))
            return curve;
        Fault(element, $"\"{text.Value}\" is no ease such as OutQuad");
        return usual;
    }

    /// <summary>
    /// For attributes that must be there. Callers test for optional ones first, since a missing one
    /// is a fault here, and the empty text may then cause a second one, as in Number.
    /// </summary>
    private string Text(XElement element, string attribute)
    {
        if (element.Attribute(attribute) is { } found)
            return found.Value;
        Fault(element, $"{attribute} is missing");
        return "";
    }

    /// <summary>
    /// Reads with a point as the decimal sign, whatever the system's language. Negative times and
    /// NaN are refused and become 0.
    /// </summary>
    private float Number(XElement element, string attribute)
    {
        var text = Text(element, attribute);
        if (float.TryParse(text, CultureInfo.InvariantCulture, out var number) && number >= 0)
            return number;
        Fault(element, $"{attribute}=\"{text}\" is no time in seconds");
        return 0;
    }

    /// <summary>
    /// A missing attribute means false without a fault. Only the lower-case words count, so "True"
    /// is reported and read as false.
    /// </summary>
    private bool Flag(XElement element, string attribute)
    {
        switch (element.Attribute(attribute)?.Value)
        {
            case null or "false": return false;
            case "true": return true;
        }
        Fault(element, $"{attribute} is either true or false");
        return false;
    }

    private static string[] Words(XElement element, string attribute) =>
        element.Attribute(attribute)?.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries) ?? [];

    /// <summary>
    /// Finds misspelt attributes, which would otherwise go unnoticed as missing optional ones. The
    /// element is still read.
    /// </summary>
    private void Check(XElement element, params ReadOnlySpan<string> known)
    {
        foreach (var attribute in element.Attributes())
            if (!known.Contains(attribute.Name.LocalName))
                Fault(element, $"<{element.Name}> has no {attribute.Name}");
    }

    /// <summary>
    /// The cast is needed because elements implement the line info explicitly. Each message has the
    /// form source:line: text, and the full stop is added here.
    /// </summary>
    private void Fault(XElement element, string what) => faults.Add($"{source}:{((IXmlLineInfo)element).LineNumber}: {what}.");
}
