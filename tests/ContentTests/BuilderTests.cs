using System.Security.Cryptography;
using System.Text.Json;
using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Server.Models.Data;

namespace Fablet.Content.Tests;

public sealed class BuilderTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly string folder = Directory.CreateTempSubdirectory("fablet-content-").FullName;

    public BuilderTests()
    {
        Write("UI/Styles.xml", "<styles><style name='big' width='500'/></styles>");
        Write("Icons/coin.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'><circle cx='4' cy='4' r='3'/></svg>");
        Write("UI/Basic/Part.xml", "<image sprite='Icons/coin'/>");
        Write("UI/Basic/Whole.xml", "<box style='big'><use view='UI/Basic/Part'/></box>");
    }

    public void Dispose()
    {
        SimpleSingletons.DestroyAll();
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void TheSameSourcesGiveTheSameBytes()
    {
        Assert.Empty(Build("one"));
        Assert.Empty(Build("two"));
        var one = Outputs("one");
        Assert.Equal(one, Outputs("two"));
        Assert.Contains("packaged/ResourcesAsset/LocalBase.bin", one.Keys);

        Assert.True(new ContentBuilder(Path.Combine(folder, "content"), Path.Combine(folder, "one")).IsUpToDate());
        Write("UI/Basic/Part.xml", "<image sprite='Icons/coin' width='9'/>");
        Assert.False(new ContentBuilder(Path.Combine(folder, "content"), Path.Combine(folder, "one")).IsUpToDate());
        Assert.Empty(Build("one"));
        // What lies on the host is never rewritten: the icons keep their file, the views get a new one.
        var changed = Outputs("one").Keys.Except(one.Keys).ToList();
        Assert.Equal(2, changed.Count);
        Assert.Single(changed, name => name.Contains("_$ui_"));
    }

    [Fact]
    public void AMovedCloneHasNothingToBuild()
    {
        Assert.Empty(Build("out"));
        var moved = folder + "-moved";
        Directory.Move(folder, moved);
        var isUpToDate = new ContentBuilder(Path.Combine(moved, "content"), Path.Combine(moved, "out")).IsUpToDate();
        Directory.Move(moved, folder);
        Assert.True(isUpToDate);
    }

    [Fact]
    public void BuiltPiecesAreSharedUntilTheyAreOldOrTooMany()
    {
        var shared = Path.Combine(folder, "pieces");
        PieceCache Open(long maxBytes = 1000) => new(shared, maxBytes);
        Open().Store("used", new byte[400]);
        Open().Store("damaged", [1, 2, 3]);
        Open().Store("forgotten", [1]);
        File.WriteAllBytes(Path.Combine(shared, "damaged"), new byte[20]);
        foreach (var (name, days) in new[] { ("used", 20), ("damaged", 10), ("forgotten", 40) })
            File.SetLastWriteTimeUtc(Path.Combine(shared, name), DateTime.UtcNow.AddDays(-days));

        Assert.Equal(400, Open().Find("used")?.Length);
        Assert.Null(Open().Find("damaged"));
        Open().RemoveOld();
        Assert.Equal(["damaged", "used"], Kept());

        // Once a day is enough.
        Open(100).RemoveOld();
        Assert.Equal(2, Kept().Length);
        File.Delete(Path.Combine(shared, ".cleaned"));
        Open(420).RemoveOld();
        Assert.Equal(["used"], Kept());

        string[] Kept() => [.. Directory.GetFiles(shared).Select(file => Path.GetFileName(file)).Where(static name => name[0] != '.').Order()];
    }

    [Fact]
    public void WhatTheManifestSaysOfABundleIsTrue()
    {
        Assert.Empty(Build("out"));
        var manifest = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(folder, "out/packaged/ResourcesAsset/AssetManifest.json"))).RootElement;
        var pack = new BinaryReader(File.OpenRead(Path.Combine(folder, "out/packaged/ResourcesAsset/LocalBase.bin")));
        using var close = pack;
        foreach (var bundle in manifest.GetProperty("Bundles").EnumerateArray())
        {
            var served = File.ReadAllBytes(Path.Combine(folder, "out/host/channels/gp/res", Text("region"), $"{Text("path")}_{Text("md5")}"));
            Assert.Equal((Text("eMD5"), bundle.GetProperty("eSize").GetInt64()), (Digest(served), served.Length));
            Assert.Equal((Text("md5"), served.Length), (pack.ReadString(), pack.ReadInt32()));
            Assert.Equal(served, pack.ReadBytes(served.Length));

            var stored = Path.Combine(folder, "stored");
            File.WriteAllBytes(stored, SimpleEncryptUtil.Decrypt(served)!);
            Assert.Equal((Text("md5"), bundle.GetProperty("size").GetInt64()), (Digest(File.ReadAllBytes(stored)), new FileInfo(stored).Length));
            Assert.NotNull(Bundle.Load(stored, bundle.GetProperty("crc").GetUInt32(), bundle.GetProperty("offset").GetInt32()));

            string Text(string name) => bundle.GetProperty(name).GetString()!;
        }
        var views = manifest.GetProperty("Bundles").EnumerateArray().Single(bundle => bundle.GetProperty("path").GetString() == "_$ui");
        Assert.Equal("_$icons", Assert.Single(views.GetProperty("deps").EnumerateArray()).GetString());
    }

    [Fact]
    public void AWrongColourOfTheStylesIsOneFaultForAllViews()
    {
        Write("UI/Styles.xml", "<styles>\n<color name='gold' value='F4B740'/> <style name='big' width='500'/></styles>");
        Assert.StartsWith("content/UI/Styles.xml:2: ", Assert.Single(Build("out")));
    }

    [Fact]
    public void AllFaultsAreListedEachWithItsLine()
    {
        Write("UI/Basic/Again.xml", "<box><use view='UI/Basic/Wrong'/></box>");
        Write("UI/Basic/Wrong.xml", "<box>\n<Nobody/>\n<use view='UI/Basic/None'/>\n<image sprite='Icons/none'/></box>");
        Write("UI/Basic/Broken.xml", "<box>\n<image</box>");
        Write("UI/Animation/Move.xml", "<clips><state name='in'><event t='1' call='OnMoved(2)'/></state></clips>");
        Write("UI/Basic/Deaf.xml", "<box>\n<Animator clips=\"UI/Animation/Move\"/></box>");
        Write("UI/Widgets/part.xml", "<box/>");
        Write("UI/Basic/Circle.xml", "<box>\n<use view='UI/Basic/Circle'/></box>");
        Write("UI/Basic/Empty.xml", "<box>\n<UILoginScene/>\n<label text=\"BTN_OKAY\"/></box>");
        Write("Config/LocalizationOthers/Localization_Others.csv", "ID,En,Fr\nBTN_OK,OK\nBTN_OK,Fine\nBTN_NO,No, thanks\n");
        Write("Settings/NoSettings.json", "{}");
        Write("Settings/GlobalSettings.json", "{\n\"screenSize\": 1,\n\"flyItemTime\": \"soon\" }");
        Write("Config/Core/KeyValue_Core.csv", "Key,IntVal\nLoginReward,5\n\"Never closed,3\nLost,4\n");

        // A fault stays one in the next build.
        var all = Build("out");
        Assert.Equal(all, Build("out"));
        var faults = all.Select(fault => string.Join(':', fault.Split(':').Take(2))).Distinct();
        Assert.Equal(["content/Config/Core/KeyValue_Core.csv:3", "content/Config/LocalizationOthers/Localization_Others.csv:3", "content/Config/LocalizationOthers/Localization_Others.csv:4", "content/Settings/GlobalSettings.json:3", "content/Settings/NoSettings.json:1", "content/UI/Basic/Broken.xml:2",
            "content/UI/Basic/Circle.xml:1", "content/UI/Basic/Circle.xml:2", "content/UI/Basic/Deaf.xml:2", "content/UI/Basic/Empty.xml:2", "content/UI/Basic/Empty.xml:3", "content/UI/Basic/Wrong.xml:2", "content/UI/Basic/Wrong.xml:3", "content/UI/Basic/Wrong.xml:4",
            "content/UI/Widgets/part.xml:1"], faults);
        Assert.False(Directory.Exists(Path.Combine(folder, "out/packaged")));
    }

    [Fact]
    public void AChangedCellIsInTheGameAfterTheNextBuild()
    {
        const string table = "Config/Core/KeyValue_Core.csv";
        Write(table, "/ How fast tickets grow\nKey,IntVal,/ remark\nLoginReward,5,5\" tall\nNormalTicketGrowMax,3,each\n");
        Assert.Empty(Build("first"));
        Assert.True(ResourcesAsset.UsePackaged(Path.Combine(folder, "first/packaged")));
        DataEntityManager.Instance.Reload();
        Assert.Equal(3, DataEntityManager.Instance.NORMAL_TICKET_GROW_MAX);

        Write(table, "Key,IntVal\nNormalTicketGrowMax,4\n");
        Assert.Empty(Build("second"));
        Assert.True(ResourcesAsset.UsePackaged(Path.Combine(folder, "second/packaged")));
        DataEntityManager.Instance.Reload();
        Assert.Equal(4, DataEntityManager.Instance.NORMAL_TICKET_GROW_MAX);

        Write(table, "Key,IntValue\nNormalTicketGrowMax,4\n");
        Assert.Equal(["content/Config/Core/KeyValue_Core.csv:1: no table of this kind has a column IntValue. Did you mean IntVal?"], Build("third"));
    }

    [Fact]
    public void AViewShowsAPictureOfAnAtlasByItsTag()
    {
        Write("UI/TextureAtlas/TA_Signs/star.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='24' height='8'><rect width='24' height='8'/></svg>");
        Write("UI/Basic/Part.xml", "<image sprite='UI#Signs/star'/>");
        Assert.Empty(Build("out"));
        Assert.True(ResourcesAsset.UseServed(Path.Combine(folder, "out/host")));
        Assert.Equal(24, ResourcesAsset.Load<SceneObject>("UI/Basic/Part")!.Get<Image>()!.Sprite!.Size.X);

        File.Move(Path.Combine(folder, "content/UI/TextureAtlas/TA_Signs/star.svg"), Path.Combine(folder, "content/UI/TextureAtlas/TA_Signs/moon.svg"));
        Assert.Contains("UI#Signs/star", Assert.Single(Build("out")));
    }

    /// <summary>The game can begin with its first story; the others arrive while somebody reads.</summary>
    [Fact]
    public void LaterStoriesCanBeBuiltLater()
    {
        foreach (var code in (string[])["T001", "T002", "T003", "T004"])
        {
            Write($"Stories/StoryConfig/{code}.config.json", "{}");
            Write($"Stories/StoryScripts/Raw/{code}/{code}.1.fablet", "*Start\n*Scene room\nAnna: Who is there?\n*Finish\n");
            Write($"Scenes/{code}/room.xml", $"<image sprite='Scenes/{code}/Pictures/room'/>");
            Write($"Scenes/{code}/Pictures/room.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'><circle cx='4' cy='4' r='3'/></svg>");
        }
        // A cover borrows from its story.
        Write("Cards/Poster/T002.xml", "<image sprite='Scenes/T002/Pictures/room'/>");
        var builder = new ContentBuilder(Path.Combine(folder, "content"), Path.Combine(folder, "out"));
        Assert.Empty(builder.Build(TextWriter.Null, firstPages: true));
        Assert.True(builder.IsUpToDate(firstPages: true));
        Assert.False(builder.IsUpToDate());
        var packaged = Outputs("out").Where(static file => file.Key.StartsWith("packaged/")).ToList();
        Assert.True(ResourcesAsset.UseServed(Path.Combine(folder, "out/host")));
        Assert.True(ResourcesAsset.Has<SceneObject>("Cards/Poster/T002"));
        Assert.False(ResourcesAsset.Has<SceneObject>("Scenes/T002/room"));

        // Each is offered as soon as it is made; a reader waits for the third.
        File.WriteAllText(Path.Combine(folder, "out", LocalHost.WantedStory), "T003");
        var offered = new List<string>();
        Assert.Empty(builder.Build(new BuildLog(() => offered.Add(string.Join(' ', OfferedStories())))));
        Assert.Equal(["T001 T003", "T001 T002 T003", "T001 T002 T003 T004"], offered);
        Assert.True(builder.IsUpToDate());
        Assert.False(File.Exists(Path.Combine(folder, "out", LocalHost.WantedStory)));
        Assert.True(ResourcesAsset.UseServed(Path.Combine(folder, "out/host")));
        Assert.True(ResourcesAsset.Has<SceneObject>("Scenes/T002/room"));
        // What came with the program is still the same.
        Assert.Equal(packaged, Outputs("out").Where(static file => file.Key.StartsWith("packaged/")));

        IEnumerable<string> OfferedStories() => JsonDocument.Parse(File.ReadAllBytes(Path.Combine(folder, "out/host/channels/gp/config/release/manifest.1.json"))).RootElement
            .GetProperty("regions").EnumerateArray().Select(static region => region.GetProperty("name").GetString()!).Where(static name => name[0] == 'T');
    }

    [Fact]
    public void AChapterComesWithItsTextsItsListAndItsSounds()
    {
        const string script = "*Start\n*Scene room\n*PlaySound knock\n  // ${Someone} knocks.\n/* Later:\n*Scene cellar\nTeo(amazed): Me!\n*/\nAnna: Who is there?\n*Finish\n";
        Write("Stories/StoryConfig/T001.config.json", "{}");
        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet", script);
        Write("Stories/StoryScripts/Raw/T001/T001.1.csv", "En,Fr\nWho is there?,Qui est là ?\n");
        Write("Scenes/T001/room.xml", "<node/>");
        Write("Scenes/T001/garden.xml", "<node/>");
        Write("Sound/story/knock.score", "title Knock\npart wood wood\nat 0 wood A3 mp\n");
        Write("Sound/Banks.json", "{ \"T001_SFX\": { \"effects\": { \"T001_*\": \"story/*\" } } }");
        Assert.Empty(Build("out"));

        Assert.True(ResourcesAsset.UsePackaged(Path.Combine(folder, "out/packaged")));
        var minified = ResourcesAsset.Load<TextAsset>("Stories/StoryScripts/T001/T001.1.min.fablet")!.Text;
        Assert.DoesNotContain("Who is there", minified);
        var text = Assert.Single(ResourcesAsset.Load<EntityLocalization>("Config/LocalizationT001/Localization_T0011")!.DataList);
        Assert.Contains(text.ID, minified);
        Assert.Equal(("Who is there?", "Qui est là ?"), (text.En, text.Fr));
        Assert.Equal(["Scenes/T001/room", "Stories/StoryConfig/T001.config"],
            ResourcesAsset.Load<EntityResourceList>("Config/ResourceListT001/ResourceList_T0011")!.DataList.Select(row => row.Path));

        var sounds = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(folder, "out/packaged/Audio/LocalSoundBanks/AurivoxAssetManifest.json"))).RootElement;
        var bank = sounds.GetProperty("banks")[0];
        var knock = sounds.GetProperty("events").EnumerateArray().Single(item => item.GetProperty("name").GetString() == "T001_knock_Play");
        Assert.Equal(bank.GetProperty("bankId").GetUInt32(), knock.GetProperty("dependencies")[0].GetUInt32());
        var file = Path.Combine(folder, "out/packaged/Audio/LocalSoundBanks", $"Aurivox_{bank.GetProperty("name")}_{bank.GetProperty("md5")}");
        Assert.Contains(SoundBank.Read(File.ReadAllBytes(file)).Events, item => item.Id == knock.GetProperty("eventId").GetUInt32());

        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet", script.Replace("*Finish", """
            Teo(amazed): Who, me?
            *AddEffect Screen_Rain
            *PlayCG kiss
            Anna: Yes, ${FristName}.
            *StartChoice
            MC: Where?
            #way
            A. Up (Cost Dimond 5)
            B. Down
            A
            *AddAttribute Courage 1 #way
            B
            Narrator: Down.
            *EndChoice
            *Finish
            """));
        Assert.Equal(["There is no figure for Teo in Stories/Sprites/T001/T001_Teo.", "There is no VFX/Screen/T001/Screen_Rain.xml.",
            "There is no VFX/CG/T001/kiss.xml.", "Nothing is called FristName: the text would have a gap here.", "There is no money called Dimond: the option would be free. Readers pay with Diamond.",
            "The tag way stands here for the second time: the reader's first pick or gift would count for both."],
            Build("out").Select(static fault => fault[(fault.IndexOf(": ", StringComparison.Ordinal) + 2)..]));

        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet", script.Replace("room", "rooom").Replace("knock", "knok"));
        Assert.Equal(["content/Stories/StoryScripts/Raw/T001/T001.1.fablet:2:8: There is no scene Scenes/T001/rooom.xml.",
            "content/Stories/StoryScripts/Raw/T001/T001.1.fablet:3:12: There is no Sound/story/knok.score."], Build("out"));
    }

    [Fact]
    public void WhoIsCalledWrongHasNoFigure()
    {
        Write("Stories/StoryConfig/T001.config.json", "{ \"_ignoreCheckCharacter\": [\"Ghost\"] }");
        foreach (var piece in (string[])["Anna/W_face_smile", "Anna/W_face_sad", "Anna/dres_home", "Anna/hair_bob", "Anna/acc_ear_gold_back", "MC/W_face_wry", "Leo/W_face_smile", "Ann-Lis/W_face_smile", "Petowl/W_face_smile"])
            Write($"Stories/Sprites/T001/T001_{piece}.svg", $"<svg xmlns='http://www.w3.org/2000/svg' width='{(piece.EndsWith("sad") ? 9 : 8)}' height='8'/>");
        foreach (var writer in (string[])["Ghost", "Rex", "Kit", "Owl"])
            Write($"Stories/Sprites/T001/ChatAvatar/{writer}.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'/>");
        Write("Stories/CharacterConfig/T001/T001_Anna.cfg.json", """
            {
              "atlasName": "TA_T001_Anna", "defaultRace": "W", "defaultEmotion": "smile",
              "defaultOutfit": "hom",
              "outfits": [{ "Outfit": "home",
                            "Dress": "home" }]
            }
            """);
        Write("Stories/CharacterConfig/T001/T001_Ana.cfg.json", "{ \"atlasName\": \"TA_T001_Ana\" }");
        Write("Stories/CharacterConfig/T001/T001_MC.cfg.json", "{ \"atlasName\": \"TA_T001_MC\" }");
        Write("Stories/CharacterConfig/T001/T001_Petowl.cfg.json", "{ \"atlasName\": \"TA_T001_Petowl\" }");
        Write("Stories/CharacterConfig/T001/T001_Ann-Lis.cfg.json", "{ \"atlasName\": \"TA_T001_Ann-Lis\" }");
        Write("Stories/StoryScripts/Raw/T001/T001.2.fablet", "*Start\n*NameInput (Sea) Gerald\n*Finish\n");
        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet",
            "*Start\nAnna(smile): Who is there?\nGhost: Me.\nTeo{DisplayMode Invisible}: And me.\nAna: Who?\nAnna(smlie): Ah.\n*AddLetter\nTitle:\nDear all,\n*RemoveLetter\nLeo: Hm.\n"
            + "*ChangeAppearance Anna (Hair bob|Face W|Emotion smlie)\n*StartLookChoice Anna\n*StartHairChoice\n#Choice_T001_hair\nA. Long (File 7|Title Plaits)\n*EndHairChoice\n"
            + "*StartOutfitChoice\n#Choice_T001_coat\nA. Dry (Title Wool|File home)\nB. Wet (File hoem)\n*EndOutfitChoice\n*EndLookChoice\n*ChangeBody MC Anan\n*ChangeAppearance Ana (Face A|Emotion smile)\n*ChangeBody MC Ann-Lis\n*ChangeBody MC Anna\n"
            + "*ChangeAppearance Anna (Accessory Ear gold)\nMC(sad): Oh.\nAnn: Oh.\n*StartShowAppearance Anna (Title The Hair of gold|Outfit hoem)\n*EndShowAppearance\n*ChangeDefaultEmotion Anna (sda)\nAnna: ${FirstName_Anan}, ${FirstName_Anna}, ${LastName}, ${FirstName_sea}!\nnarrator: Oh.\n"
            + "*AddChat (Ghost)\nGhost: Boo.\n*RemoveChat\n*AddChat (Rex)\nRex: Woof.\n*RemoveChat\n*AddChat pets\nMC: Who?\nKit: Miaow.\n*RemoveChat\n*AddChat (Type Unknown)\nAnna: Boo.\n*RemoveChat\n"
            + "*ChangeAppearance Anna (Accessory Ear None|Accessory aer None)\n*StartLookChoice Pet\n*StartPetChoice\n#Choice_T001_pet\nA. An owl (File owl)\n*EndPetChoice\n*EndLookChoice\n*If (Pet == owl OR Pet == olw)\n#If_T001\n*Endif\n*AddSocialPlatform feed\n*AddTweet Owl (AvatarName Owl|Tag post_1): Hoo\n*RemoveSocialPlatform\n*Finish\n");
        var builder = new ContentBuilder(Path.Combine(folder, "content"), Path.Combine(folder, "out"));
        var faults = builder.Build(TextWriter.Null);
        Assert.Equal(["34:19: Is Anan somebody else than Anna?", "34:70: Is sea somebody else than Sea?", "34:47: Up to here nobody has asked for the reader's name: the text would say MC. \"*NameInput Alex\" asks."],
            builder.Doubts.Select(static doubt => doubt["content/Stories/StoryScripts/Raw/T001/T001.1.fablet:".Length..]));
        Assert.Equal(["5:1: There is no figure for Ana in Stories/Sprites/T001/T001_Ana. Did you mean Anna? For a voice from somewhere write \"Ana{DisplayMode Invisible}: …\".", "6:6: Anna has no face called smlie, only sad, smile.",
            "11:1: There is no Stories/CharacterConfig/T001/T001_Leo.cfg.json, which says what Leo wears. For a voice from somewhere write \"Leo{DisplayMode Invisible}: …\".",
            "12:49: Anna has no emotion called smlie.", "16:15: Anna has no hair called 7.", "21:14: Anna has no outfit called hoem.",
            "24:16: There is no figure for Anan in Stories/Sprites/T001/T001_Anan. Did you mean Anna?",
            "30:1: There is no figure for Ann in Stories/Sprites/T001/T001_Ann. Did you mean Anna? For a voice from somewhere write \"Ann{DisplayMode Invisible}: …\".",
            "31:58: Anna has no outfit called hoem.", "33:29: Anna has no face called sda, only sad, smile.",
            "35:1: There is no figure for narrator in Stories/Sprites/T001/T001_narrator. Did you mean Narrator? For a voice from somewhere write \"narrator{DisplayMode Invisible}: …\".",
            "39:11: There is no figure for Rex in Stories/Sprites/T001/T001_Rex. Who only calls or writes stands in \"_ignoreCheckCharacter\" of Stories/StoryConfig/T001.config.json: else an empty circle would.",
            "44:1: There is no figure for Kit in Stories/Sprites/T001/T001_Kit. Who only calls or writes stands in \"_ignoreCheckCharacter\" of Stories/StoryConfig/T001.config.json: else an empty circle would.", "49:54: Anna wears nothing at aer. Did you mean ear?", "56:27: Pet is never olw, only owl."],
            faults.Where(static fault => fault.Contains(".fablet")).Select(static fault => fault["content/Stories/StoryScripts/Raw/T001/T001.1.fablet:".Length..]));
        Assert.Equal(["content/Stories/CharacterConfig/T001/T001_Anna.cfg.json:3: there is no outfit hom. Did you mean home?",
            "content/Stories/CharacterConfig/T001/T001_Anna.cfg.json:5: there is no piece dress_home. Did you mean dres_home?",
            "content/Stories/Sprites/T001/T001_Anna/W_face_sad.svg:1: this piece is drawn on 9 × 8, the others on 8 × 8: it would hang in the wrong place."],
            faults.Where(static fault => !fault.Contains(".fablet")));
    }

    [Fact]
    public void ALetterHasItsPartsInAllLanguages()
    {
        Write("Stories/StoryConfig/T001.config.json", "{}");
        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet", "*Start\n*AddLetter\nTitle:\nMonday\nContent:\nDear all ✱\n*RemoveLetter\n*Finish\n");
        Write("Stories/StoryScripts/Raw/T001/T001.1.csv", "En,Fr\nTitle:,Titre :\nMonday,Lundi\nDear all ✱,Chers tous ✱\n");
        Assert.Empty(Build("out"));
        Assert.Empty(File.ReadAllLines(Path.Combine(folder, "out/untranslated.txt")));
        Assert.True(ResourcesAsset.UsePackaged(Path.Combine(folder, "out/packaged")));
        Assert.Equal(["Title:", "Lundi", "Content:", "Chers tous *"], ResourcesAsset.Load<EntityLocalization>("Config/LocalizationT001/Localization_T0011")!.DataList.Select(static text => text.Fr));
    }

    /// <summary>A changed line can be read at once; its translation may follow.</summary>
    [Fact]
    public void WhatWaitsForATranslationIsListed()
    {
        Write("Stories/StoryConfig/T001.config.json", "{}");
        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet", "*Start\nAnna: Come in!\nAnna: …\nAnna: Who is there?\n*Finish\n");
        Write("Stories/StoryScripts/Raw/T001/T001.1.csv", "En,Fr\nWho is there?,Qui est là ?\nCome in.,Entrez.\n");
        Write("Config/LocalizationOthers/Localization_Others.csv", "ID,En,Fr\nBTN_OK,Fine,\n");
        Assert.Empty(Build("out"));
        Assert.Equal(["content/Config/LocalizationOthers/Localization_Others.csv:2: Fr: Fine", "content/Stories/StoryScripts/Raw/T001/T001.1.csv: Fr: Come in!",
            "content/Stories/StoryScripts/Raw/T001/T001.1.csv:3: nobody says \"Come in.\" any more."], File.ReadAllLines(Path.Combine(folder, "out/untranslated.txt")).Order(StringComparer.Ordinal));

        Write("Stories/StoryScripts/Raw/T001/T001.1.csv", "En,Fr\nWho is there?,Qui est là ?\nCome in!,Entrez !\n");
        Assert.Empty(Build("out"));
        Assert.Equal(["content/Config/LocalizationOthers/Localization_Others.csv:2: Fr: Fine"], File.ReadAllLines(Path.Combine(folder, "out/untranslated.txt")));
    }

    [Theory]
    [InlineData("Anna: Hi\n  *Endchoice", "3:4: There is no command \"*Endchoice\". Did you mean \"*EndChoice\"?")]
    [InlineData("*If (Courage >= 1)\nAnna: You dare!\n*Else\n*EndIf", "2:1: This block needs a tag")]
    [InlineData("*StartChoice\nMC: Well?\nA. Yes\nA\nMC: Yes!\n*EndChoice", "2:1: This block needs a tag")]
    [InlineData("  *StartChoice\nMC: Well?\n#Choice_T001\nA. Yes (Cost much)\n*EndConfirm",
        "2:3: A route is missing.", "5:1: The price is not clear.", "6:1: \"*EndConfirm\" ends the block \"*StartChoice\" of line 2.")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. Go (quietly)\nB. Stay (HideWen Courage > 1)\nA\nB\n*EndChoice",
        "5:1: \"quietly\" is no parameter", "6:1: \"HideWen Courage > 1\" is no parameter")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. In\nB. Out\nC. Up\nD. Down\nA\nB\nC\nD\n*EndChoice", "8:1: Three options fit on the screen.")]
    [InlineData("*StartCondition\n#If_T001\nA. brave (Courage = 1)\nB. shy ()\nA\nB\n*EndCondition", "4:1: \"Courage = 1\" is no condition")]
    [InlineData("*StartCondition\n#If_T001\nB. his (Gender Leo == M)\nA. any (Race Leo == W)\nC. hers\nA\nC\n*EndCondition", "4:1: Option B has no route")]
    [InlineData("*SetAttribute Courage 2 #Attr_T001\n*StartCondition\n#If_T001\nC. brave (Courage > 1)\nA. any (Race Leo == W)\nC\nAnna: Yes!\nA\n*EndCondition")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. In\nB. Out\nB\nAnna: Out!\nA\nAnna: In!\n*EndChoice", "2:1: A route is missing.", "7:1: Here belongs the route of option A, not of B.")]
    [InlineData("*StartLookChoice Anna\n*StartHairChoice\n#Choice_T001\nA. Long (File long)\nB. Short (File bob)\nA\nAnna: Long!\n*EndHairChoice\n*EndLookChoice", "6:1: Option B has no route")]
    [InlineData("*StartLookChoice Anna\n*StartHairChoice\n#Choice_T001\nA. Long (File long)\nB\nAnna: Long!\n*EndHairChoice\n*EndLookChoice", "6:1: No option leads here: there are only 1.")]
    [InlineData("*StartCondition\n#If_T001\nA. his (Gender Leo == M)\nB. hers\nA\nA\nAnna: He!\nB\nAnna: She!\n*EndCondition", "7:1: No route of a choice begins here")]
    [InlineData("A. In\n*StartChoice\nMC: Go?\n#Choice_T001\nA. In\nB. Out\nA\nC. Up\nB\n*EndChoice\nC", "2:1: This option is never shown.", "9:1: This option is never shown.", "12:1: No route of a choice begins here")]
    [InlineData("*SetAttribute Courage 1 #Attr_T001\n*StartChoice\nMC: Go?\n#Choice_T001\nA. In\nA\n*If (Courage > 0)\n#If_T001\n*If (Courage < 2)\n#If_T001_b\nAnna: In!\n*EndChoice", "13:1: \"*EndChoice\" ends the block \"*If (Courage < 2)\" of line 10. \"*Endif\" belongs above it.")]
    [InlineData("/*\nAnna: Hi", "2:1: The block \"/*\" has no end: \"*/\", alone on a line, is missing.")]
    [InlineData("*SetAttribute Courage 1 #Attr_T001\n*If\n#If_T001\nAnna: Hi\n*Else (Courage > 2)\nAnna: Hi\n*Endif", "3:1: The condition is missing", "6:1: \"*Else\" asks for nothing.")]
    [InlineData("*AddPhoneCall In (Type Unknwn)\nAnna: Hi\n*ChangePhoneCallType (Type Displai)\n*RemovePhoneCall\n*AddVideoCall In (Type Phonne)\n#VideoCallTop room Anna\n*ChangeVideoCallType (Type Unknon)\n*RemoveVideoCall\n*AddTV (Type Dirct)\n*RemoveTV",
        "2:1: \"Unknwn\" is none of Unknown, Display,", "4:1: \"Displai\" is none of", "6:1: \"Phonne\" changes nothing here. Did you mean \"Phone\"?", "7:15: There is no Scenes/T001/room.xml.", "7:20: There is no Stories/Sprites/T001/ChatAvatar/Anna.svg", "8:1: \"Unknon\" changes nothing here.", "10:1: \"Dirct\" is none of Fade,", "10:1: The picture is black without a place")]
    [InlineData("*SendPicture Anna (Cost Diamond 5|File cat) #Pic_T001\n*AddTV (Device NewTV|Scene news)\n*RemoveTV\n*AddPhoneCall Out\n*RemovePhoneCall",
        "2:40: There is no VFX/ChatImage/T001/cat.xml.", "3:28: There is no Scenes/T001/news.xml.", "5:1: Who is on the phone is missing", "2:1: Readers pass this by")]
    [InlineData("*If (Gender Leo == Man OR Race MC == White OR Race MC == W)\n#If_T001\nAnna: Hi\n*Endif", "2:20: No gender is called Man, only M, F.", "2:38: No race is called White, only ")]
    [InlineData("Anna: https://door.example // Really?\n*Delay 1 // Long", "2:28: Readers will see this, too")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. In (Cost Diamond 5 FreeWen Courage > 1)\nB. Out (HideWhen HasItem)\nA\nB\n*EndChoice", "5:1: The price is not clear.", "6:1: \"HasItem\" is no condition")]
    [InlineData("*SetAttribute Keys 0 #Attr_T001\n*StartChoice\nMC: Go?\n#Choice_T001\nA. In (LockWhen Keys < 1 Tip It is locked.)\nB. Out (Cost Diamond 5|LockWhen Keys < 1|Tip It is locked.)\nA\nB\n*EndChoice",
        "6:26: Tip would belong to the condition before it.")]
    [InlineData("*StartInsertGroup\n*StartInsertOption rain\nAnna: Wet.\n*EndInsertOption\n*EndInsertGroup\n*StartInsertGroup\n*EndInsertGroup\n*OpenInsertOption rain", "7:1: A chapter has one insert group")]
    [InlineData("*StartInsertGroup\n*StartInsertOption rain\nAnna: Wet.\n*EndInsertOption\n*StartInsertOption rain\nAnna: Dry.\n*EndInsertOption\n*EndInsertGroup\n*OpenInsertOption rain", "3:1: Another piece below is called \"rain\", too.")]
    [InlineData("*AddLetter\n// From Anna\nTitel:\nMonday\nContent: Dear you\nContent:\nP.S.: ✱ // Sure?\nSignature:\n*RemoveLetter", "3:1: Readers would see this: a letter or an article holds no remarks.",
        "4:1: Readers will see this as a line of the text. Did you mean \"Title:\"?", "6:1: Readers will see \"Content:\", too", "8:9: Readers will see this, too")]
    [InlineData("*AddArticle\nRain\n\nIt rains.\nIt will rain.\n*RemoveArticle\n*AddLetter\nDear you,\nit rains.\n*RemoveLetter\n*AddArticle\nRain\nContent:\nIt rains.\nIt will rain.\n*RemoveArticle",
        "5:1: Readers see this in place of the title above it.")]
    [InlineData("*AddTV (Scene yard)\nNarrator: Hm.\n*RemoveTV\n*AddTV (Scene yard_dusk)\nNarrator: Hm.\n*ChangeTVScene (Item NoSignal)\n*RemoveTV\n*ChangeTVScene (Scene yard_dusk)", "2:15: There is no Scenes/T001/yard.xml.",
        "9:1: Outside a broadcast readers see this place small")]
    [InlineData("*AddChat girls (Anna)\nNarrator: It buzzes.\nAnna: Hi\n*RemoveChat", "2:17: There is no Stories/Sprites/T001/ChatAvatar/Anna.svg")]
    [InlineData("*AddSocialPlatform feed\n*StartChoice\n\nAnna: Go?\n#Choice_T001\nA. In\nA\n*StartChoice\nMC: Go?\n#Choice_T001_more\nA. In\nA\n*EndChoice\n*EndChoice\n*RemoveSocialPlatform\n*StartChoice\nAnna: Go?\n#Choice_T001_last\nA. In\nA\n*EndChoice",
        "5:1: In chats and feeds readers don't see the line that asks")]
    [InlineData("*AddSocialPlatform feed\n*AddLetter\nHello\n*RemoveLetter\nAnna: Hi\n*RemoveSocialPlatform", "5:1: \"*AddSocialPlatform\" of line 2 ends here, too")]
    [InlineData("*SetAttribute Mood good #Attr_T001\n*FoldAttributes MaxKey [Courage,Corage] Nature\n*If (Mood == god OR Nature == Courage)\n#If_T001\nAnna: Hi\n*Endif\n*ChangeChatType (Type Custom_cat)\n*WriteLetter (Type Headlin): Dear you\n*AddAttribute Courage 1 (ShowIcon haert) #Attr_T001_more",
        "3:33: No chapter sets or adds to Corage. Did you mean Courage?", "4:14: Mood is never god, only good.", "8:30: There is no Stories/Sprites/T001/ChatAvatar/cat.svg", "9:1: \"Headlin\" changes nothing here. Did you mean \"Headline\"?", "10:35: There is no Stories/Sprites/Common/AttributeIcons/haert", "8:1: Readers pass this by: it shows only in the block that begins with \"*AddChat\".", "9:1: Readers pass this by")]
    [InlineData("*SetAttribute Kept-all 2 #Attr_T001\n  *If (Kept-all >= 1)\n#If_T001\nAnna: ${Kept-all}!\n  *Endif\n  *Scene yrad", "7:10: There is no scene Scenes/T001/yrad.xml.")]
    [InlineData("*AddSocialPlatform feed\n*AddTweet Anna (Tag post_1): The sea #sun\n*AddTweet Anna (Tag pics_2): Again #sun\n*AddTweet MC (Like 1|Tag post_1): More\n*RemoveSocialPlatform",
        "3:11: There is no Stories/Sprites/T001/ChatAvatar/Anna.svg", "4:11: There is no Stories/Sprites/T001/ChatAvatar/Anna.svg",
        "5:11: There is no Stories/Sprites/T001/ChatAvatar/MC.svg", "5:26: The tag post_1 stands here for the second time")]
    [InlineData("*SetAttribute Courage 3 #Attr_T001_set\n*SubAttribute Courage 1 #Attr_T001\nAnna: Oh.\n*SubAttribute Courage 1 #Attr_T001", "5:26: The tag Attr_T001 stands here for the second time")]
    [InlineData("*Scene (Color banana) park", "2:23: There is no scene Scenes/T001/park.xml.", "2:1: \"banana\" is no colour")]
    [InlineData("*AddEffect Rain (Time 1|Type Dress)", "2:12: There is no VFX/Scene/T001/Rain.xml.", "2:30: \"Dress\" is none of Empty, CrossRace,")]
    [InlineData("*RemoveEffect Scene_Rian\n*StopSound rian", "2:15: There is no VFX/Scene/T001/Scene_Rian.xml.", "3:12: There is no Sound/story/rian.score.")]
    [InlineData("*OpenInsertOption rain\n*AddAttribute Courage much #much", "2:1: This chapter has no insert group", "3:1: \"much\" can't be added")]
    [InlineData("*StartComponentDisplay\n#DisplayModule (File map)\n#OperationModule (Type MultiChoice)\n*EndComponentDisplay", "2:1: The panel asks, but nothing can be answered",
        "3:22: There is no Stories/ComponentDisplay/T001/map.xml.", "4:24: There is no UI/Widgets/Stories/Modern/ComponentDisplay/UIMultiChoice_Modern.xml.")]
    [InlineData("*StartComponentDisplay\n#DisplayModule (File page)\n#OperationModule (Type TapToContinue)\n*StartComponentChoice\n#Choice_T001\nA. Yes\nB. No\nA\nB\n*EndComponentChoice\n*EndComponentDisplay",
        "3:22: Readers would pass this by", "4:24: There is no UI/Widgets/Stories/Modern/ComponentDisplay/UITapToContinue_Modern.xml.", "5:1: Readers aren't asked this")]
    [InlineData("*StartLookChoice Anna\n*StartOutfitChoice\nAnna: Which one?\n// Both\n#Choice_T001\nA. Dry (File raincoat)\nB. Wet (File swimsuit)\nA\nAnna: Dry!\nB\nAnna: Wet!\n*EndOutfitChoice\n*EndLookChoice", "4:1: Readers pass this by: here stand only a tag")]
    [InlineData("*StartLookChoice Anna\n*StartAccessoryChoice\n#Choice_T001\nA. Gold (File gold)\n*EndAccessoryChoice\n*StartAccessoryChoice (ear Big)\n#Choice_T001_ear\nA. Gold (File gold)\n*EndAccessoryChoice\n*EndLookChoice", "3:1: None of this would be worn")]
    [InlineData("*StartOutfitChoice Anna\n#Choice_T001\nA. Dry (File raincoat)\n*EndOutfitChoice", "2:1: This choice dresses nobody.")]
    [InlineData("*StartLookChoice Anna\n*StartWholeBodyChoice\n#Choice_T001\nA. Dry (Outfit raincoat|Cost Diamond 5)\n*EndWholeBodyChoice\n*EndLookChoice", "5:1: Readers get this for nothing")]
    [InlineData("*StartLookChoice Anna\n*StartOutfitChoice\n#Choice_T001\nA. Dry (Outfit raincoat)\n*EndOutfitChoice\n*StartMultiChoice\n#Choice_T001_all\nA. Wet (Hair bob|File home)\n*EndMultiChoice\n*EndLookChoice",
        "5:9: \"Outfit\" dresses nobody here. Did you mean \"File raincoat\"?", "9:18: \"File\" dresses nobody here. Did you mean \"Outfit home\"?")]
    // What follows a mistake is looked at all the same.
    [InlineData("*AddLetter\nDear all,\n*RemoveLeter\n*ChangeFxAnim (Animm storm|Effect Rian)", "4:1: A letter cannot hold a \"*\"", "5:35: There is no VFX/Scene/T001/Rian.xml.", "5:1: A letter cannot hold", "6:1: A letter cannot hold")]
    [InlineData("*AddLetter\nDear all,\n/*\n*AddChat\nBoris: Hi\n*/\n*RemoveLetter", "4:2: A letter cannot hold a \"*\"", "5:1: A letter cannot hold", "7:1: A letter cannot hold")]
    [InlineData("*AddPhoneCall Anna ((Type Unknown)\n*RemovePhoneCall", "2:21: \"(\" does not belong here.")]
    [InlineData("*AddChat (Anna)\nAnna: Hi", "2:11: There is no Stories/Sprites/T001/ChatAvatar/Anna.svg", "2:1: The block \"*AddChat (Anna)")]
    [InlineData("*SetAttribute Courage 0 #Attr_T001\n*If (Courage >= 1)\n#If_T001\nAnna: You dare!\n*Endif", "4:1: No reader ever gets here")]
    // Nobody gets there for the tag alone.
    [InlineData("*SetAttribute Zeal 0 #Attr_T001\n*AddAttribute Zeal 1 #Attr_T001_a\n*AddAttribute Zeal 1 #Attr_T001_a\n*If (Zeal >= 2)\n#If_T001\nAnna: You dare!\n*Endif", "4:23: The tag Attr_T001_a stands here for the second time")]
    [InlineData("*If (Corage >= 1)\n#If_T001\nAnna: You dare!\n*Endif", "2:6: No chapter sets or adds to Corage. Did you mean Courage?")]
    [InlineData("*If (Courage >= 1)\n#If_T001\nAnna: You dare!\n*Endif", "2:1: Courage is asked for before it is set.")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. In\nB. Out\nA\nAnna: In!\n*EndChoice", "6:1: Option B has no route")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. In\nA. Out\nA\nB", "2:1: The block \"*StartChoice\" has no end: \"*EndChoice\" is missing.", "6:1: There is an option A already.")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. In (Cost Diamond 5\nB. Out\nC. Up\nA\nB\nB\n*EndChoice", "5:7: This bracket has no end", "10:1: Here belongs the route of option C, not of B.")]
    [InlineData("#Tga_T001_begin\n*PlayMusic secrit\n*AddPhoneCall In Otto\nOtto: Hello?\n*RemovePhoneCall", "3:12: There is no Sound/music/secrit.score.",
        "4:18: There is no Stories/Sprites/T001/ChatAvatar/Otto.svg", "4:18: There is no Stories/Sprites/T001/ChatAvatar/MC.svg", "2:2: Other tags don't begin with \"#Tga\". Did you mean \"#Tag_T001_begin\"?")]
    [InlineData("*StartPlayMiniGame SearchGame_7 Room\n#Game_T001\n*EndPlayMiniGame", "2:1: No search is called SearchGame_7: readers would pass by it.")]
    [InlineData("*StartPlayMiniGame Search_2 Room\n#Game_T001\n*EndPlayMiniGame", "2:1: No search is called Search_2: readers would pass by it.")]
    [InlineData("*NameInput Alex\nAnna: Hi {FirstName_MC}, hi ${FirstName}!", "3:11: Readers will see this as it stands here. For the name write \"${FirstName_MC}\".")]
    [InlineData("Anna: Good night <emoji_9>", "2:19: There is no UI/Emoji/emoji_9.svg")]
    [InlineData("*SetAttribute Courage 1 #bold\nAnna: Yours is <sprite name=card_${Courage}>.")]
    [InlineData("Narrator: <effect=atention>Hey</effect>, <color=rde>you</color> </b there.\n*AddLetter\n<effect=jiter>Dear</effect> <b>all,\n*RemoveLetter", "2:19: There is no effect atention: the text would stand still. Did you mean attention?",
        "2:42: Texts know no tag <color=rde>: readers would see it.", "2:65: This tag has no \">\" at its end", "4:9: There is no effect jiter", "4:29: This goes on to the end of the text: </b> is missing.")]
    [InlineData("Narrator: I <3 you. 1 < 2 > 0 <shrugs> <B>Hey</b> <color=\"#FF0000\">a</color> <size=30>c</size> <effect=jitter>d</effect><br>e")]
    [InlineData("*ModelZoom Close (Type ScneOnly)\n*AddPopup (Type Achievment|Content Hey)\n*AddTV (Device NweTV)\nNarrator: Hm.\n*RemoveTV\n*AddVideoCall In (Type Unknwon)\nNarrator: Hm.\n*RemoveVideoCall",
        "2:1: \"ScneOnly\" is none of ChangeAll,", "3:1: \"Achievment\" changes nothing here. Did you mean \"Achievement\"?", "4:1: \"NweTV\" is none of OldTV,", "7:1: \"Unknwon\" changes nothing here.", "4:1: The picture is black without a place")]
    [InlineData("*ModelZoom Close (Type SceneOnly)\n*AddPopup (Type Common|Content Hey)\n*StartWriteLetter\n*WriteLetter (Type Letter): Dear Anna\n*EndWriteLetter")]
    [InlineData("*AddTV (Scene yrad)\nNarrator: Hm.\n*RemoveTV\n*AddAttribute Courage 1 (ShowIcon haert) #bold\n*StartChoice (File kye)\nMC: Go?\n#Choice_T001\nA. In (ItemFile kye)\nB. Out\nA\nB\n*EndChoice\n*ChangeSceneAnim (Anim wvaes)\n*FoldAttributes MaxKey [Courage,Wti] Nature",
        "2:15: There is no Scenes/T001/yrad.xml.", "5:35: There is no Stories/Sprites/Common/AttributeIcons/haert_Common.ref.", "6:20: There is no Stories/Items/T001/kye.svg.", "9:17: There is no Stories/Items/T001/kye.svg.",
        "14:24: Nothing in Scenes/T001/ has a state wvaes.", "15:33: No chapter sets or adds to Wti.")]
    [InlineData("/*\n*ChangeAppearance Anna (TagName Choice_T001_old)\n*/\n*ChangeAppearance Anna (TagName Choice_T001_coat)\n*If (Gender Leo == Male)\n#If_T001\nAnna: He!\n*Endif", "5:33: Up to here no choice has the tag Choice_T001_coat", "6:20: No gender is called Male, only M, F.")]
    [InlineData("Anna|Thnik: Hi", "2:1: \"Thnik\" is none of Talk, Think, Shout.")]
    [InlineData("Anna{Position Left}[NAME_GRNA]: Hi", "2:21: Config/LocalizationOthers/Localization_Others.csv has no name NAME_GRNA")]
    [InlineData("*If (IdeaBoardCount >= 1 AND InventoryCount >= 1)\n#If_T001\nAnna: All that!\n*Endif\n*StartChoice\nMC: Well?\n#Choice_T001\nA. Bread > cake\nB. “Love == money.” (Tip No)\nA\nB\n*EndChoice")]
    [InlineData("*AddPopup (Title A friend|Content Anna likes you)\n*AddPopup (Type Achievement|Title A friend|Content Anna likes you)\n*AddAttribute Courage 1 (ShowValue) #bold\n*AddPopup (Type Achievement|Title A friend)\n*AddPopup (Content: Anna likes you)",
        "2:12: Only an achievement shows its title", "4:26: Readers get a notice only with a picture", "5:1: Readers see this only with a text", "6:19: Readers will see this, too: no colon")]
    [InlineData("*AddAttribute Corage 1 #Attr_T001", "2:15: No chapter sets Corage or asks for it. Did you mean Courage?")]
    [InlineData("*SetAttribute Courage 1 #bold\n*StartChoice\nMC: Go?\n#Choice_T001\nA. In (Cost Diamond 5 FreeWhn Courage > 3)\nB. Out (Cost Diamond 5 FreeWhen Courage > 3|Tipp Not now)\nC. Up (Cost Diamond 5 FreeWhen Courage > 3|Tip Not now)\nA\nB\nC\n*EndChoice",
        "6:1: The price is not clear.", "7:1: \"Tipp Not now\" is no parameter")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. In (Cost Diamond -5)\nB. Out\nA\nB\n*EndChoice", "5:1: The price is not clear.")]
    [InlineData("*SendPicture Anna (File cat|Cost Diamond -5) #Pic_T001",
        "2:25: There is no VFX/ChatImage/T001/cat.xml.", "2:1: \"Diamond-5\" is no price.", "2:1: Readers pass this by")]
    [InlineData("*StartChoice (Loop A,D)\nMC: Go?\n#Choice_T001\nA. In\nB. Out\nA\nB\n*EndChoice", "2:1: No option D is here to lead back")]
    [InlineData("#FirstName Alex\n*StartNameInput Anna\n#FirstName Annie\n*EndNameInput\n#LastName Holt\n*AddComment Anna: Hi\n*OpenInventoryTutorialStep1: Look!\n*AddLetter\n#FirstName\n*RemoveLetter\n*StartInsertGroup\n*StartInsertOption rain\n*WriteLetter: Rain.\n*EndInsertOption\n*EndInsertGroup\n*StartWriteLetter\n*OpenInsertOption rain\n*EndWriteLetter",
        "7:13: There is no Stories/Sprites/T001/ChatAvatar/Anna.svg", "2:1: Readers pass this by: it shows only in the block that begins with \"*StartNameInput\".", "6:1: Readers pass this by", "7:1: Readers pass this by", "8:1: Readers pass this by: it explains the bottom menu")]
    [InlineData("*StartComponentChoice\nMC: Hm?\n#Choice_T001\nA. Yes\nA\nAnna: Yes!\n*EndComponentChoice\n*AddPhoneCall In (Type Unknown)\nAnna: Hi\n*ChangePhoneCallType (Type Display)\n*RemovePhoneCall\n*ChangePhoneCallType (Type Unknown)",
        "2:1: Readers pass this by: it shows only in the block that begins with \"*StartComponentDisplay\".", "13:1: Readers pass this by")]
    [InlineData("#Tag_T002_begin", "2:2: This tag belongs to T002. Here it is \"Tag_T001_begin\".")]
    [InlineData("The sea: Hello\nSea[The sea]: Hello\nHe said it twice: no.\n*AddSocialPlatform feed\n*AddComment Old Leo: Hi\n*RemoveSocialPlatform",
        "2:1: Readers would see the name Thesea.", "4:1: Readers would see the name Hesaidittwice.", "6:13: There is no Stories/Sprites/T001/ChatAvatar/OldLeo.svg")]
    [InlineData("*StartGenderChoice Leo\nAnna: Who is Leo?\n#Choice_T001\nA. A woman\nB. A man\n*EndGenderChoice\nAnna: Is ${GenderKey_Leo_he} in?",
        "2:1: The answer would be forgotten", "8:1: \"GenderKey_Leo_he\" leaves a gap")]
    [InlineData("*StartInsertGroup\n*StartInsertOption rain\n#Tag_T001_rain\nNarrator: Wet.\n*EndInsertOption\n*StartInsertOption sun\n#Tag_T001_sun\nNarrator: Dry.\n*EndInsertOption\n*EndInsertGroup\n*OpenInsertOption rain\n*OpenInsertOption sun\n*OpenInsertOption rain\n#Tag_T001_end",
        "4:2: rain is read in several places")]
    [InlineData("#tag_T001_begin\n*SetAttribute Courage 1 #bold\n*StartChoice\nMC: Go?\n#choice_T001\nA. In (LockWhen Courage > 3|Tip Bravery == trouble)\nB. Out\nA\nB\n*EndChoice")]
    [InlineData("*If (HasItem lamp)\n#If_T001\nAnna: Light!\n*Endif", "2:14: No reader ever gets lamp")]
    [InlineData("*AddInventoryItem lamp 1 #Item_T001\n*If (HasInventory lmap)\n#If_T001\nAnna: Light!\n*Endif", "2:19: Stories/StoryConfig/T001.config.json has no thing called lamp.", "3:19: Stories/StoryConfig/T001.config.json has no thing called lmap.")]
    [InlineData("*AddIdeaBoardItem photo #Idea_T001\n*OpenIdeaBoard (UnlockWhen potho_PlayEnd)", "3:28: Stories/StoryConfig/T001.config.json has no thing called potho.", "2:19: Readers won't find it on their board")]
    [InlineData("*AddInventoryItem photo 2 #Item_T001", "2:19: Config/LocalizationT001/Localization_T0010.csv has no text photo_2", "2:19: Config/LocalizationT001/Localization_T0010.csv has no text photo_Des_2", "2:19: It has no picture")]
    [InlineData("Narrator: Cost him 3 years it has.")]
    [InlineData("*StartNameInput\n#FirstName Alex\n*EndNameInput\nAnna: Come in, ${FirstName}!")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA. In\nB. Out\nA\nb\n*EndChoice", "8:1: The letter of an option is a capital: \"B\".")]
    [InlineData("*StartChoice\nMC: Go?\n#Choice_T001\nA) In\nB. Out\nA\nB\n*EndChoice", "5:2: No bracket belongs here. An option is written \"A. Open the door.\"")]
    [InlineData("*If Courage >= 1\n#If_T001\nAnna: You dare!\n*Endif", "2:5: A condition stands in parentheses, as in \"*If (Courage >= 3)\".")]
    [InlineData("*AddAttribute Courage 1", "2:24: A tag is missing here")]
    [InlineData("*StartChoice (Time 9)\nMC: Go?\n#Choice_T001\nA. In\nB. Out\nA\nB\n*EndChoice", "2:1: \"Time\" wants the letter of the option")]
    [InlineData("*StartChoice (Type ChooseItem|Time 9|Default A)\nMC: Which?\n#Choice_T001\nA. The key\nA\n*EndChoice", "2:1: No clock runs beside things", "5:1: Readers see an empty card here")]
    [InlineData("// Remarks\n*StartChoice\n// stand\nMC: Go?\n#Choice_T001\nA. In\n/*\nanywhere\n*/\nB. Out\nA\nB\n*EndChoice\n*StartCondition\n// too\n#Condition_T001\nC. any (Race Leo == W)\nA. his (Gender Leo == M)\nB. hers\nA\nB\nC\n*EndCondition\n*StartInsertGroup\n// and\n*StartInsertOption rain\nNarrator: Wet.\n*EndInsertOption rain\n*EndInsertGroup\n*OpenInsertOption rain\n#Tag_R101_door\n*StartLookChoice Anna\n// too\n*StartHairChoice\n#Choice_T001_hair\nA. Long (File long)\n*EndHairChoice\n*EndLookChoice\n*StartNameInput MC\n// too\n#FirstName Alex\n*EndNameInput\nMC: ${FirstName}.")]
    public void WritersReadWhatIsWrongInTheirWords(string script, params string[] faults)
    {
        Write("Stories/StoryConfig/T001.config.json", """{ "_StoryItems": [{ "_id": "frame", "_iconList": ["photo", "lamp"] }, { "_id": "photo" }] }""");
        Write("Stories/StoryConfig/T002.config.json", "{}");
        Write("Scenes/T001/yard_dusk.xml", "<node/>");
        Write("Stories/ComponentDisplay/T001/page.xml", "<box/>");
        Write("Stories/StoryScripts/Raw/T001/T001.2.fablet", "// Later\n*Start\n*SetAttribute Courage 1 #brave\n*Finish\n");
        AssertFaults("Stories/StoryScripts/Raw/T001/T001.1.fablet", $"*Start\n{script}\n*Finish\n", faults);
    }

    [Fact]
    public void WhatIsSoldOrPromisedCanBeSeen()
    {
        Write("Config/Store/StoreInfo_GooglePlay.csv", "ProductId,Position,Enabled,Name\nTickets5,4,TRUE\nTickets9,4,TRUE\nTickets99,4,FALSE\nCard,2,TRUE,STORE_CARD\n");
        Write("Config/Activities/ActivityKeyFree.csv", "ActivityID,StartTime,EndTime,Stories\nfeast,20270111000000,20270112000000,T009\nlate,20270112000000,20270111000000,\nnever,20271311000000,20271312000000,\n");
        Write("UI/Basic/PopWindow/UIPopStore.xml", "<box><UIPopStore><Icons Name=\"Tickets5\" Sprite=\"Icons/coin\"/></UIPopStore></box>");
        Write("Config/EventCalendarRewards/EventCalendarReward_M5.csv", "Day,ItemIDs,ItemCounts\n" + string.Concat(Enumerable.Range(1, 31).Select(static day => day is 6 or 7 ? $"{day},3 1,60 2\n" : $"{day},3,60\n")));
        Assert.Collection(Build("out").Where(static fault => fault.Contains("/Config/")),
            static fault => Assert.EndsWith(":2: there is no story T009.", fault),
            static fault => Assert.EndsWith(":3: this event ends before it begins.", fault),
            static fault => Assert.Contains(":4: 20271311000000 is no time.", fault),
            static fault => Assert.StartsWith("content/Config/EventCalendarRewards/EventCalendarReward_M5.csv:7: day 6 has room for one gift", fault),
            static fault => Assert.StartsWith("content/Config/Store/StoreInfo_GooglePlay.csv:3: Tickets9 has no picture", fault),
            static fault => Assert.EndsWith(":5: no table in Config has the text STORE_CARD.", fault));
    }

    [Theory]
    [InlineData("Store/StoreInfo_X", "ProductId,ItemList,ItemCountList\na,9,5", "2: there is no item 9, so players would get nothing. There are 1 Ticket, 2 Diamond, 3 Coin,")]
    [InlineData("Store/StoreInfo_X", "ProductId,ItemList,ItemCountList\na,2 1,20", "2: \"2 1\" names 2 items, \"20\" has 1 counts.")]
    [InlineData("Store/StoreInfo_X", "ProductId,PriceUSD\na,-99\nb,", "2: PriceUSD is below zero", "3: b has no price")]
    [InlineData("Package/Package_X", "ProductId,ItemList,ItemCountList,Enabled\na,4,7,TRUE\nb,4,8,FALSE", "2: there is no bonus pack 7")]
    [InlineData("JigsawPuzzle/JigsawRewards", "ActivityID,RewardPoints,Rewards\na,1,2:10+8:44", "2: there is no picture UserAvatar/44.svg.")]
    [InlineData("Core/KeyValue_Core", "Key,IntArrayVal\nLobbyPrize_ItemList,2 1\nLobbyPrize_ItemCount,15", "2: \"2 1\" names 2 items")]
    [InlineData("Core/KeyValue_Core", "Key,IntVal\nLoginRewrad,20\nLoginReward,20", "2: the game asks for no setting LoginRewrad. Did you mean LoginReward?")]
    [InlineData("BonusPack/BonusPack", "ID,ArticleType,ArticleDetail,Count\n1,Outfit,gown,1", "2: Config/UserImage has no Outfit called gown.")]
    [InlineData("UserImage/UserImage_Model", "ID,Part\ngown,Outfitt", "2: nobody could wear gown.")]
    [InlineData("Task/Task_Daily", "ID,TaskType,Times\n1,1,1\n2,99,1\n1,2,1\n3,1,0", "3: there is no TaskType 99 here", "4: 1 stands in line 2 already", "5: Times is how often")]
    [InlineData("Activities/ActivityKeyFree", "ActivityID,StartTime,EndTime\nfair,20270104000000,20270111000000\nweekend_1,20270108000000,20270111000000\nweekend_2,20270115000000,20270118000000\nfeast,20270117000000,20270119000000", "5: this event rests while weekend_2 runs")]
    [InlineData("Activities/ActivityLimitedPack", "ActivityID,ProductId,Enabled\na,pouch,TRUE", "2: neither Config/Store nor Config/Package sells pouch.")]
    [InlineData("EventCalendarRewards/EventCalendarReward_M5", "Day,ItemIDs,ItemCounts\n1,3,60", "2: the calendar ends here: on day 2")]
    [InlineData("EventCalendarRewards/EventCalendarReward_M5", "Day,ItemIDs,ItemCounts\n1,3,60\n3,3,60\n4,3,60", "3: here belongs day 2, not 3")]
    [InlineData("EventCalendarRewards/EventCalendarReward_M5", "Day,ItemIDs,ItemCounts\n1,3,60\n1,3,60", "3: here belongs day 2, not 1")]
    [InlineData("LocalizationOthers/Localization_Others", "ID,En,Fr\nBTN_A,In ${DAY} days,Dans ${JOUR} jours\nBTN_B,She,${GenderKey_A_elle}", "2: a translation has ${JOUR} where the text has ${DAY}")]
    [InlineData("LocalizationOthers/Localization_Others", "\"/ \"\"Yes\"\"; or no\"\nID,En\nBTN_A,Yes")]
    [InlineData("LocalizationOthers/Localization_Others", "ID,En,Fre\nBTN_A,Yes,Oui\nBTN_B,No,Non", "1: no table of this kind has a column Fre. Did you mean Fr?")]
    [InlineData("LocalizationOthers/Localization_Others", "ID;En;Fr\nBTN_A;\"Yes; please\";Oui\nBTN_B;No;Non", "1: the cells are separated by semicolons.")]
    public void MistakesInTablesAreToldOnce(string table, string rows, params string[] faults) => AssertFaults($"Config/{table}.csv", rows, faults);

    [Theory]
    [InlineData("""{ "Mails": [{ "Id": "hello", "Texts": { "En": { "Title": "Hello", "Text": "Hello!" } } }] }""", "1: The mail \"hello\" has no text in Fr: write")]
    [InlineData("""{ "GiftCodes": [{ "Code": "SNOW", "Coins": 5 }, { "Code": "snow", "Coins": 6 }] }""", "1: \"SNOW\" stands here 2 times.")]
    [InlineData("""{ "GiftCodes": [{ "Code": "SNOW" }] }""", "1: The code SNOW gives nothing")]
    [InlineData("""{ "GiftCodes": [{ "Code": "SNOW", "Coins": -5 }] }""", "1: A gift can't be below zero.")]
    [InlineData("""{ "GiftCodes": [{ "Code": "SNOW", "Diamonts": 5 }] }""", "1: Nothing is called \"Diamonts\" here. Did you mean \"Diamonds\"?")]
    [InlineData("""{ "GiftCodes": [{ "Code": "SNOW", "Coins": 5, "Sharing": "Sharde" }] }""", "1: Sharing can't have this value. It wants one of None, AnySingleUser,")]
    [InlineData("""{ "GiftCodes": [{ "Code": "SNOW", "Coins": 5, "Until": "soon" }] }""", "1: Until can't have this value. It wants a day such as")]
    public void MistakesInWhatTheServerGivesAreTold(string players, string fault)
    {
        Write("Settings/FontSetting.json", """{ "supportLanguages": ["En", "Fr"] }""");
        AssertFaults("Server/Players.json", players, fault);
    }

    /// <summary>As many spreadsheets save a table.</summary>
    [Fact]
    public void LettersThatAreNotUtf8AreRefused()
    {
        Write("Config/LocalizationOthers/Localization_Others.csv", "");
        File.WriteAllBytes(Path.Combine(folder, "content/Config/LocalizationOthers/Localization_Others.csv"), System.Text.Encoding.Latin1.GetBytes("ID,En,Fr\nBTN_A,Yes,Oui\nBTN_B,Summer,Été\n"));
        Assert.StartsWith("content/Config/LocalizationOthers/Localization_Others.csv:3: this file isn't saved as UTF-8", Assert.Single(Build("out")));
    }

    /// <summary>And not all that show it.</summary>
    [Fact]
    public void APictureThatCannotBeDrawnIsTold()
    {
        Write("Icons/coin.svg", "");
        Assert.Equal(["content/Icons/coin.svg:1: this file is empty."], Build("out"));
    }

    [Fact]
    public void ACoverCountsAsSoonAsItLiesThere()
    {
        Write("Cards/CardsConfig.json", "{ \"Cards\": [{ \"Code\": \"T002\" }] }");
        foreach (var cover in (string[])["Normal/Fr/T001", "Poster/T001", "Poster/Pictures/T001", "Poster/T002", "Category/mystery"])
            Write($"Cards/{cover}.ref", "Icons/coin");
        Assert.Empty(Build("out"));
        Assert.True(ResourcesAsset.UseServed(Path.Combine(folder, "out/host")));
        var told = new List<string>();
        void Listen(LogLine line) => told.Add(line.Text);
        Log.Written += Listen;
        var cards = CardsConfig.Instance;
        Log.Written -= Listen;
        Assert.DoesNotContain(told, static text => text.Contains("has no field"));
        Assert.True(cards.IsNormalAvailable("T001", ELanguageCode.Fr, out _) && cards.IsPosterAvailable("T001", out _) && cards.IsCategoryAvailable("mystery"));
        Assert.False(cards.IsNormalAvailable("T001", ELanguageCode.En, out _) || cards.IsPosterAvailable("T002", out _));
    }

    [Theory]
    [InlineData("""[{ "Code": "T001" }]""", "1: T001 lacks text FULLNAME_T001 in Config/LocalizationBook, text DESC_T001 in Config/LocalizationBook, text ChapterDesc_T001_1 in Config/LocalizationBook, "
        + "Stories/StoryConfig/T001.config.json, Config/LocalizationT001/Localization_T0010.csv, Cards/Normal/T001.svg, Cards/Poster/T001.xml, Stories/CharacterConfig/T001/T001_MC.cfg.json.")]
    [InlineData("""[{ "Code": "T001" },,]""", "1: ',' is an invalid start of a value")] // alone: the chapter that no list has follows from it
    public void AStoryListTellsWhatItLacks(string stories, string fault)
    {
        Write("Server/Stories.json", stories);
        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet", "*Start\nNarrator: Dust.\n*Finish\n");
        Assert.StartsWith("content/Server/Stories.json:" + fault, Assert.Single(Build("out")));
    }

    [Theory]
    [InlineData("Server/Stories.json", """[{ "Code": "T001", "Tags": ["mistery"] }]""", "1: no table in Config has the text Tag_mistery, so players would see that. Did you mean Tag_mystery?")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.fablet", "*Start\n*Finish\n", "1: a chapter's file is called by story and chapter")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.3.fablet", "*Start\nNarrator: Dust.\n*Finish\n", "1: nobody would come to this chapter: there is no T001.2.fablet before it.")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.1.csv", "En,Fr\nDust.,Poussière.\nDust.,Poudre.\n", "3: \"Dust.\" has another translation in line 2 already")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.1.csv", "En,Fr\n${FirstName}!,${Prénom} !\n", "2: a translation has ${Prénom} where the text has ${FirstName}")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.1.csv", "En,Fr\nDust.,Étonné${GenderKey_MC_e} ?\n", "2: \"GenderKey_MC_e\" leaves a gap")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.1.csv", "En,Fr\nDust.,<effect=jiter>Poussière.</effect>\n", "2: There is no effect jiter")]
    [InlineData("Config/LocalizationOthers/Localization_Others.csv", "ID,En\nTag_mystery,<b>Mystery\n", "2: This goes on to the end of the text: </b> is missing.")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.1.fablet", "Narrator: Dust.\n*Finish\n", "1:1: A chapter begins with")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.2.txt", "*Start\nNarrator: Dust.\n*Finish\n", "1: a chapter's file ends with .fablet, not with .txt.")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.1.fablet", "*Start\nNarrator: <b>More</b> <red>dust</red>.\n*Finish\n", "2:32: Texts know no tag </red>")]
    [InlineData("Scenes/T001/Pictures/attic.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='800' height='600'/>", "1: a place is 1680 × 2048 large, or twice as wide. This one is 800 × 600")]
    [InlineData("Scenes/T001/yard.xml", "<node>\n<sprite name='s1' sprite='Scenes/T002/Pictures/yard'/> </node>", "2: Scenes/T002/Pictures/yard belongs to T002")]
    [InlineData("Cards/Normal/T001.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='800' height='600'/>", "1: a cover is 600 × 800 large.")]
    [InlineData("Server/Lobby.json", """{ "Rows": [{ "Kind": "CategoryTypes", "Category": "new" }] }""", "1: The row has no list new.")]
    [InlineData("Stories/StoryScripts/Raw/T001/T001.1.fablet", "*Start\n*StartPlayMiniGame SearchGame_7 Room\n#Game_T001\n*EndPlayMiniGame\n*Finish\n", "2:1: There is no MiniGame/T001/.xml, the room of row 7")]
    public void AFileThatDoesNotFitItsStoryIsTold(string file, string text, string fault)
    {
        Write("Server/Stories.json", """[{ "Code": "T001" }]""");
        Write("Stories/StoryScripts/Raw/T001/T001.1.fablet", "*Start\nNarrator: Dust.\n*Finish\n");
        Write("Config/LocalizationOthers/Localization_Others.csv", "ID,En\nTag_mystery,Mystery\n");
        Write("Config/MiniGame/SearchGame.csv", "ID,PrefabName\n7\n");
        Write("Scenes/T001/attic.xml", "<node> <sprite name='s1' sprite='Scenes/T001/Pictures/attic'/> </node>");
        Write("Stories/StoryConfig/T001.config.json", "{}");
        Write("Stories/StoryConfig/T002.config.json", "{}");
        Write("Scenes/T002/Pictures/yard.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='1680' height='2048'/>");
        Write(file, text);
        var builder = new ContentBuilder(Path.Combine(folder, "content"), Path.Combine(folder, "out"));
        Assert.Contains(builder.Build(TextWriter.Null).Concat(builder.Doubts), told => told.StartsWith($"content/{file}:{fault}", StringComparison.Ordinal));
    }

    /// <param name="faults">How those of the file begin, after its name.</param>
    private void AssertFaults(string file, string text, params string[] faults)
    {
        Write(file, text);
        var builder = new ContentBuilder(Path.Combine(folder, "content"), Path.Combine(folder, "out"));
        var told = builder.Build(TextWriter.Null).Concat(builder.Doubts).Select(fault => fault.Replace($"content/{file}:", "")).ToList();
        Assert.Equal(faults, told.Select((fault, i) => fault[..Math.Min(fault.Length, faults.ElementAtOrDefault(i)?.Length ?? 80)]));
    }

    private IReadOnlyList<string> Build(string output) =>
        new ContentBuilder(Path.Combine(folder, "content"), Path.Combine(folder, output)).Build(TextWriter.Null);

    private void Write(string path, string text)
    {
        path = Path.Combine(folder, "content", path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    private Dictionary<string, string> Outputs(string output) => ((string[])["host", "packaged"])
        .SelectMany(tree => Directory.GetFiles(Path.Combine(folder, output, tree), "*", SearchOption.AllDirectories))
        .Order(StringComparer.Ordinal)
        .ToDictionary(file => Path.GetRelativePath(Path.Combine(folder, output), file).Replace('\\', '/'), file => Digest(File.ReadAllBytes(file)));

    private static string Digest(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));

    /// <summary>Each build ends with a line.</summary>
    private sealed class BuildLog(Action onBuilt) : StringWriter
    {
        public override void WriteLine(string? text) => onBuilt();
    }
}
