/*
 * Gives the reader a story item and remembers the tag, so that reading the line again gives
 * nothing. A subclass passes its parts to Read, which has to happen before Execute because the tag
 * is needed there. Execute stores the item with its progress in Director.SDM, raises an event for
 * the subclass's MenuItem, and ends the line in either case.
 */
using System.Globalization;
using Quorvel;

/// <summary>Gives the reader an item of the story, once for each tag.</summary>
public abstract class StoryItemLine : TracelessLine, ILineTagged
{
    protected string ItemName { get; private set; } = "";

    protected int Progress { get; private set; }

    public string? Tag { get; set; }

    public abstract string TagType { get; }

    protected abstract StoryBottomMenuItem MenuItem { get; }

    public override void Execute()
    {
        if (!Director.SDM.HasOption(Tag!))
        {
            StoryUtility.TrackTagEvent(Tag);
            // Set before the item is looked up: a name that the story config doesn't know uses up
            // the tag too.
            Director.SDM.SetOption(Tag, "1");
            if (Director.StoryConfig?.GetConfigItem(ItemName) is { } item)
            {
                Director.SDM.AddOrSetStoryItem(item, Progress);
                TamberEventManager.Raise(new TryAddStoryBottomMenuEvent(MenuItem));
            }
        }
        EndExecute();
    }

    public override string ToString() => $"*{TagType} {ItemName} {Progress} #{Tag}";

    /// <param name="progress">Null keeps the default.</param>
    protected void Read(string itemName, string? progress, string tag, int defaultProgress, string logName)
    {
        (ItemName, Tag, Progress) = (itemName, tag, defaultProgress);
        // The default progress was set above and stays, both here and when the text is no number.
        if (progress is null)
            return;
        // The invariant culture reads "2.7" alike on every device, and the cast cuts it to 2.
        if (double.TryParse(progress, CultureInfo.InvariantCulture, out var number))
            Progress = (int)number;
        else
            ScriptFaults.Report(this, logName + " Item Progress format error",
                $"\"{progress}\" is no progress: only numbers are.");
        if (Progress < 0)
            ScriptFaults.Report(this, logName + " Item Progress Can't be smaller than 0", "An item's progress can't be below 0.");
    }
}
