namespace Quorvel.UI;

/// <summary>Fills a long list a few cells a frame: nobody sees its end at once. The list's component calls <see cref="Continue"/> in each of its frames.</summary>
internal sealed class GradualFilling
{
    /// <summary>More than a screen has.</summary>
    private const int AtOnce = 8;

    private Action<int> fill = static _ => { };
    private int next, count;

    /// <param name="fill">Shows the cell of that number.</param>
    public void Begin(int count, Action<int> fill)
    {
        (this.count, this.fill, next) = (count, fill, 0);
        Continue();
    }

    /// <summary>Nothing more comes of what was begun.</summary>
    public void Stop() => count = 0;

    public void Continue()
    {
        for (var end = Math.Min(count, next + AtOnce); next < end; next++)
            fill(next);
    }
}
