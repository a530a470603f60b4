using System.Text.RegularExpressions;
using Fablet.Engine;
using Quorvel.Config;
using Quorvel.Config.Remote;
using Quorvel.Translate;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

public sealed class TextTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly TestTables tables = new();

    public TextTests()
    {
        tables.Add("Settings/FontSetting", new FontSetting { supportLanguages = [ELanguageCode.En, ELanguageCode.Fr, ELanguageCode.Pt] });
        tables.Add<EntityLocalization>("Config/LocalizationOthers/Localization_Others",
            "ID|En|Fr",
            "GREETING|Hello, ${name}! <emoji_3>|Bonjour, ${name} ! <emoji_3>",
            "TWICE|interface");
        tables.Add<EntityLocalization>("Config/LocalizationFeedback/Localization_Feedback", "ID|En", "TWICE|feedback");
        tables.Add<EntityLocalization>("Config/LocalizationBook/Localization_Book", "ID|En", "TWICE|book");
        tables.Add<EntityLocalization>("Config/LocalizationS001/Localization_S0011", "ID|En|Fr", "line|The sea.|La mer.");
    }

    private static DataEntityManager Texts => DataEntityManager.Instance;

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("pt-BR", ELanguageCode.Pt)]
    [InlineData("de-DE", ELanguageCode.En)] // not offered
    [InlineData("zh-CN", ELanguageCode.En)]
    public void ANewPlayerReadsInTheDevicesLanguageFromThenOn(string device, ELanguageCode expected)
    {
        world.Device.DeviceLanguage = device;
        Assert.Equal(expected, Texts.LanguageCode);
        world.Device.DeviceLanguage = "fr-FR";
        Assert.Equal(expected, Texts.LanguageCode);
    }

    [Fact]
    public void LabelsAreDrawnInTheLanguageThatIsChosen()
    {
        Choose(ELanguageCode.En);
        var label = new SceneObject("label").Add<Label>();
        var text = label.Object.Add<UITextLocalization>();
        text.text = "GREETING";
        text.SetParam("name", "Mara", refresh: true);
        Assert.Equal("Hello, Mara! <sprite name=emoji_3>", label.Text);

        Scenes.Register("LoadingScene", static () => { });
        label.Object.KeepAcrossScenes();
        UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Fr, isRefresh: true);
        Assert.Equal("Bonjour, Mara ! <sprite name=emoji_3>", label.Text);
    }

    [Fact]
    public void PlainWordsOfATemplateAreFilledInBeforeTheyShow()
    {
        var template = SceneObject.NewTemplate("label");
        UITextLocalization.Author(template.Add<Label>(), "Day ${DAY}");
        template.SetActive(false);
        var label = template.Instantiate();
        label.Get<UITextLocalization>()!.SetParam("DAY", "3");
        label.SetActive(true);
        Assert.Equal("Day 3", label.Get<Label>()!.Text);
    }

    [Fact]
    public void WhatIsNotTranslatedIsEnglishAndWhatIsUnknownShowsItself()
    {
        Choose(ELanguageCode.It);
        Assert.StartsWith("Hello", Texts.TranslateText("GREETING"));
        Assert.StartsWith("Bonjour", Texts.TranslateText("GREETING", ELanguageCode.Fr));
        Assert.Equal("NO_SUCH_TEXT", Texts.TranslateText("NO_SUCH_TEXT"));
        Assert.Single(world.Faults, "TranslateText with localizeId(NO_SUCH_TEXT) NOT FOUND!");
    }

    [Fact]
    public void LaterTablesWinAndNamesOfStoriesComeWithTheContent()
    {
        Assert.Equal("feedback", Texts.TranslateText("TWICE"));
        Texts.Reload();
        Assert.Equal("book", Texts.TranslateText("TWICE"));
    }

    [Fact]
    public void AChapterIsReadInTheChosenLanguageOnlyIfAllOfItIs()
    {
        ChapterInfo[] chapters = [new() { ID = 1, Languages = ["En", "Fr"] }, new() { ID = 2, Languages = ["En"] }];
        GameConfigManager.Instance.InitializeBaseInfo(new RpServerBaseInfoModel
        {
            Stories = [new StoryInfoModel { Code = "S001", Stacking = true, TotalChapterCount = 2, Chapters = chapters }],
        });
        Choose(ELanguageCode.Fr);
        Texts.SwitchChapter("S001", 1, 0);
        StoryDirector.Instance.StoryCode = "S001";
        StoryDirector.Instance.ChapterIndex = 1;
        Assert.Equal("La mer.", Texts.TranslateStoryText("line"));

        // Its texts are missing: those of the chapter before are better than none.
        Texts.SwitchChapter("S001", 2, 0);
        StoryDirector.Instance.ChapterIndex = 2;
        Assert.Equal("The sea.", Texts.TranslateStoryText("line"));
    }

    [Fact]
    public void MaskedWordsAreFoundInAnyCaseAndMayBePatterns()
    {
        Assert.Equal("", Texts.GetMaskWordFormat());
        tables.Add<EntityMaskWords>("Config/MaskWords/MaskWords", "Word", "darn", "d[o0]h", "darn");
        Texts.Reload();
        Assert.Equal("**** dog **** day", Regex.Replace("DARNdarn dog D0h day", Texts.GetMaskWordFormat(), "****"));
    }

    [Fact]
    public void ChineseLabelsGetChineseFontsOfTheSameUse()
    {
        tables.Add("Settings/FontSetting", new FontSetting
        {
            _FontCollection =
            [
                new() { _Code = ELanguageCode.En, _Font = [new(FontType.NotoSans_Regular) { _fontName = "Sans" }, new(FontType.festus) { _fontName = "Serif" }] },
                new()
                {
                    _Code = ELanguageCode.Hans, _fontPathPre = "Fonts",
                    _Font = [new(FontType.NotoSans_Regular) { _fontName = "SansHans" }, new(FontType.festus) { _fontName = "SerifHans" }],
                },
            ],
        });
        tables.Add("Fonts/SansHans", new FontAsset { Name = "SansHans" });
        tables.Add("Fonts/SerifHans", new FontAsset { Name = "SerifHans" });
        var label = new SceneObject("label").Add<Label>();
        label.Font = "Serif";
        Choose(ELanguageCode.Hans);
        TranslateManager.Instance.InitFontAsset(label);
        TranslateManager.Instance.InitFontAsset(label);
        Assert.Equal("SerifHans", label.Font);
    }

    private static void Choose(ELanguageCode language) => UserDataManager.Instance.ChangeLanguageCode((int)language, isRefresh: false);
}
