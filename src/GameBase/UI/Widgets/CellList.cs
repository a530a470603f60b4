namespace Quorvel.UI;

/// <summary>Lists whose cells are copies of the first one. Those that aren't needed are hidden until they are.</summary>
internal static class CellList
{
    /// <summary>The cell of that number, shown, and made when there are too few.</summary>
    public static T At<T>(List<T> cells, int index) where T : Component
    {
        if (index >= cells.Count)
            cells.Add(cells[0].Instantiate(cells[0].Object.Parent));
        cells[index].Object.SetActive(true);
        return cells[index];
    }

    /// <param name="first">Begins the list where it is still empty.</param>
    public static T At<T>(List<T> cells, T first, int index) where T : Component
    {
        if (cells.Count == 0)
            cells.Add(first);
        return At(cells, index);
    }

    public static void HideFrom<T>(List<T> cells, int index) where T : Component
    {
        for (; index < cells.Count; index++)
            cells[index].Object.SetActive(false);
    }
}
