using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>What the chapter has changed between the reader's character and the others.</summary>
public abstract class UIProgressViewModern : UICompleteViewModern
{
    [Field] protected UITextLocalization chapterName = null!;
    [Field] protected UIRomanceGroup romanceGroup = null!;

    /// <summary>Seconds until the bars come in, and until they grow.</summary>
    [Field] protected float InDuration = 0.4f, IntimacyDuration = 0.8f;

    protected DetailStoryData? story;
    protected ChapterConfig? chapterConfig;
    protected ChapterData? curChapterData;

    protected static StoryConfig? StoryConfig => StoryDirector.Instance.StoryConfig;

    public override void InitData(string storyCode, int endChapter)
    {
        base.InitData(storyCode, endChapter);
        var player = PlayerDataManager.Instance;
        chapterConfig = StoryConfig?.GetChapterConfig(endChapter);
        story = player.GetStoryDetail(storyCode);
        curChapterData = player.GetChapterData(story, endChapter);
        chapterName.SetParam("CHAPTERCOUNT", endChapter.ToString(), refresh: true);
    }

    public override void Init()
    {
        StoryDisplayManager.Instance.HideAllCharacters();
        romanceGroup.Init(chapterConfig, curChapterData, InDuration, IntimacyDuration);
    }

    /// <summary>An attribute before a chapter and now: the chapter keeps what it has added.</summary>
    internal static (int Before, int Now) ValuesOf(string attribute, ChapterData? chapter)
    {
        var now = (int)StoryDirector.Instance.SDM.GetIntimacy(attribute);
        return (now - (chapter?.Attributes.TryGetValue(attribute, out var added) == true ? (int)added.LongVal : 0), now);
    }
}

/// <summary>Who came closer.</summary>
public sealed class UIIntimacyViewModern : UIProgressViewModern
{
    /// <summary>Room between the bars, by how many people the chapter counts.</summary>
    private static readonly Dictionary<int, float> LayoutList = new() { [2] = 100, [3] = 60, [4] = 40 };

    [Field] private VerticalLayout progressLayout = null!;

    /// <summary>For other numbers.</summary>
    [Field] private float defaultLayout = 40;

    public override void Init()
    {
        base.Init();
        progressLayout.Spacing = LayoutList.GetValueOrDefault(chapterConfig?._ChapterData.Count ?? 0, defaultLayout);
    }
}

/// <summary>What people think, then who came closer.</summary>
public sealed class UIPrestigeViewModern : UIProgressViewModern
{
    [Field] private UIPrestigeGroup prestigeGroup = null!;

    public override void Init()
    {
        base.Init();
        var popularity = chapterConfig?._ChapterData.Find(static character => character.type == AttributeType.Popularity);
        prestigeGroup.Object.SetActive(popularity is not null);
        if (popularity is null)
        {
            LogUtil.Critical(_storyCode + ".config CompleteViews try to show IntimacyRankExtra, but Chapter Popularity Attribute is null");
            return;
        }
        var (before, now) = ValuesOf(popularity._name, curChapterData);
        prestigeGroup.SetProgress(now, before, popularity._maxValue, IntimacyDuration);
    }
}

/// <summary>What the reader's character has become, who came closer, and what was found.</summary>
public sealed class UIExploreViewModern : UIProgressViewModern
{
    [Field] private UIAbilitiesGroup abilitiesGroup = null!;
    [Field] private UIItemGroup itemGroup = null!;

    public override void Init()
    {
        base.Init();
        abilitiesGroup.Init(StoryConfig);
        itemGroup.Init(story, StoryConfig, curChapterData, InDuration);
    }
}
