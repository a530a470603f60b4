namespace Quorvel
{
    /// <summary>Where the top bar stands while a view is on screen.</summary>
    public enum TopBarState
    {
        /// <summary>Above the views beside it.</summary>
        Top,

        /// <summary>One place lower.</summary>
        Bottom,
    }
}

namespace Quorvel.UI
{
    public sealed class ChangeTopBarStateEvent(TopBarState state) : TamberGameEvent
    {
        public TopBarState State = state;
    }
}
