using Fablet.Engine;
using Quorvel.RedpointSystem;

namespace Fablet.GameTests;

public sealed class BadgeTests
{
    /// <summary>Without a rule or a change that has it counted, a badge would stay as its template has it.</summary>
    [Fact]
    public void EachKindIsCountedAtTheStartAndWhenSomethingChanges()
    {
        using var world = new GameWorld();
        var badges = Enum.GetValues<RedpointType>().ToDictionary(static kind => kind, static kind => new SceneObject(kind.ToString()));
        foreach (var (kind, badge) in badges)
            RedpointManager.Instance.RegisterRedpoint(kind, new RedpointCell(badge, null));
        Assert.Empty(Lit());

        foreach (var badge in badges.Values)
            badge.SetActive(true);
        foreach (var change in Enum.GetValues<RedpointEventType>())
            RedpointManager.Instance.TriggerRedpoint(change);
        Assert.Empty(Lit());

        // Nobody has logged in, so nothing waits.
        IEnumerable<RedpointType> Lit() => badges.Where(static badge => badge.Value.ActiveSelf).Select(static badge => badge.Key);
    }
}
