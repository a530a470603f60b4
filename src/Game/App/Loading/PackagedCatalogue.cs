using Quorvel.Config;
using Server.Models.Response;

namespace Quorvel.Loading;

/// <summary>What the server's catalogue would say of the stories that came with the program.</summary>
internal static class PackagedCatalogue
{
    public const string Story = "S001";

    public static RpServerBaseInfoModel Read()
    {
        var chapters = Enumerable.Range(1, int.MaxValue - 1)
            .TakeWhile(static index => ResourcesAsset.Has<TextAsset>(ResourcesRoute.StoryMinScript(Story, index, 0)))
            .Select(static index => new ChapterInfo { ID = index, Languages = [nameof(ELanguageCode.En), nameof(ELanguageCode.Fr)] })
            .ToArray();
        return new RpServerBaseInfoModel
        {
            Stories = [new StoryInfoModel { Code = Story, Stacking = true, Updating = true, TotalChapterCount = chapters.Length, Chapters = chapters }],
        };
    }
}
