using Quorvel.UI;

/// <summary>The story's characters with a chosen gender, as rows that are kept for reuse.</summary>
internal sealed class GenderRows(SceneObject content, SceneObject rowPrefab)
{
    private readonly List<GenderRow> rows = [];

    public void Refresh()
    {
        var characters = StoryDirector.Instance.StoryConfig?.GenderConfig.Character ?? [];
        for (var i = 0; i < characters.Count; i++)
        {
            if (i == rows.Count)
                rows.Add(rowPrefab.Instantiate(content).Get<GenderRow>()!);
            rows[i].Object.SetActive(true);
            rows[i].InitRow(characters[i].Name);
        }
        CellList.HideFrom(rows, characters.Count);
    }
}
