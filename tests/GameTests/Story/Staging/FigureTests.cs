using Fablet.Engine;
using Quorvel;
using Quorvel.Config;

namespace Fablet.GameTests;

/// <summary>What characters look like.</summary>
public sealed class FigureTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void LooksArePutTogetherFromPieces()
    {
        stage.Characters.DisplayCharacter("Anna");
        var anna = stage.Figure("Anna");
        Assert.Equal("W_body_default dress_red W_face_default hair_short", stage.Pieces("Anna"));

        anna.ChangeOutfit("walk");
        anna.ChangeHair("long");
        anna.ChangeHair("");
        anna.ChangeAccessories(["ear_gold", "earring_tin"]);
        Assert.Equal("W_body_arms coat_red W_face_default hair_long acc_ear_gold acc_earring_tin", stage.Pieces("Anna"));
        Assert.Equal((true, false), (anna.IsWearing("walk"), anna.IsWearing("home")));

        anna.ChangeOutfit("home");
        anna.ChangeOutfit("wings");
        anna.ChangeRace("B");
        anna.ChangeAccessory("ear_None");
        Assert.Equal("B_body_default dress_red B_face_default hair_long acc_earring_tin", stage.Pieces("Anna"));
    }

    [Fact]
    public void ANewFaceComesInOverTheOldOne()
    {
        stage.Say("Anna: Hello.");
        stage.World.Host.Run(1);
        var anna = stage.Figure("Anna");
        anna.ChangeEmotionWithAnimation("smile");
        Assert.Equal("smile", anna.CurEmotion);
        stage.World.Host.Run(0.1f);
        Assert.Equal("W_body_default dress_red W_face_default W_face_smile hair_short", stage.Pieces("Anna"));
        Assert.InRange(Face().Alpha, 0.1f, 0.9f);

        // Back before the smile is there.
        anna.ChangeEmotionWithAnimation("default");
        stage.World.Host.Run(0.4f);
        Assert.Equal("W_body_default dress_red W_face_default hair_short", stage.Pieces("Anna"));
        Assert.Equal(1, Face().Alpha);

        anna.ChangeEmotionWithAnimation("bored");
        Assert.Equal("default", anna.CurEmotion);
        Assert.Contains("[Script] 人物Anna 没有表情 **bored**", stage.World.Faults);

        anna.Object.SetActive(false);
        anna.ChangeEmotionWithAnimation("smile");
        Assert.Equal("default", anna.CurEmotion);

        SpriteRenderer Face() => anna.Object.GetAllInChildren<SpriteRenderer>().MinBy(static piece => piece.Name.Contains("_face_") ? piece.Object.WorldZ : 9)!;
    }

    /// <summary>There is no old face yet that would close the new one's gaps.</summary>
    [Fact]
    public void WhoComesWithASmileHasAWholeFace()
    {
        stage.Characters.DisplayCharacter("Anna");
        stage.Figure("Anna").ChangeEmotionWithAnimation("smile");
        stage.World.Host.Step();
        Assert.All(stage.Figure("Anna").Object.GetAllInChildren<SpriteRenderer>(), static piece => Assert.Equal(1, piece.Alpha));
    }

    [Fact]
    public void WhoDoesNotComeIntoTheNextScenePutsItsPicturesAway()
    {
        stage.Characters.DisplayCharacter("Anna");
        stage.Figure("Anna").ChangeHair("long");
        var look = stage.Pieces("Anna");

        ChangeScene();
        stage.Characters.DisplayCharacter("Anna");
        stage.World.Host.Run(20);
        Assert.NotEmpty(PicturesHeld());

        ChangeScene();
        Assert.NotEmpty(PicturesHeld());
        stage.World.Host.Run(20);
        Assert.Empty(PicturesHeld());

        stage.Characters.DisplayCharacter("Anna");
        Assert.Equal(look, stage.Pieces("Anna"));

        void ChangeScene()
        {
            stage.Characters.InstantHideAllCharacters();
            stage.Characters.PassScene();
            stage.World.Host.Step();
        }
        List<SpriteRenderer> PicturesHeld() => stage.Figure("Anna").Object.GetAllInChildren<SpriteRenderer>(includeInactive: true);
    }

    [Fact]
    public void CharactersComeAsTheReaderDressedThem()
    {
        var progress = StoryDirector.Instance.SDM;
        progress.SaveClosetData("Anna", "B", "long", "walk", null, ["ear_gold"]);
        stage.Characters.DisplayCharacter("Anna");
        const string saved = "B_body_arms coat_red B_face_default hair_long acc_ear_gold";
        Assert.Equal(saved, stage.Pieces("Anna"));

        // A look is shown and taken back.
        stage.Characters.CacheAppearance("Anna");
        stage.Characters.DisplayShowAppearance(Stage.Line<LineGroupShowAppearance>("*StartShowAppearance Anna (Outfit home|Title A ball)\n*EndShowAppearance").LineChildren.OfType<LineShowAppearance>().First());
        Assert.Equal("B_body_default dress_red B_face_default hair_long acc_ear_gold", stage.Pieces("Anna"));
        stage.Characters.RevertCachedAppearance("Anna");
        Assert.Equal(saved, stage.Pieces("Anna"));

        // Relatives take after the main character.
        progress.SaveClosetData("MC", "B", null, null, null, []);
        (stage.Config.samplesToMatchMC, stage.Config.raceAndHairToMatchMC) = ("Aunt,Uncle", "Twin");
        foreach (var name in (string[])["Uncle", "Twin"])
            stage.Characters.DisplayCharacter(name);
        Assert.Equal(("short", "Bdefault", "B"), (LookOf("Uncle").CurHair, LookOf("Twin").CurHair, LookOf("Uncle").CurFace));

        Quorvel.UserData.AppearanceData LookOf(string name) => stage.Characters.GetAppearanceData(name)!;
    }

    [Fact]
    public void RelativesKeepTheirOwnLookAndNameUntilTheReaderChoosesAFace()
    {
        stage.Config.raceAndHairToMatchMC = "Twin";
        GlobalSettings.Current.samplesToMatchColour = "Aunt";
        var progress = StoryDirector.Instance.SDM;
        progress.SetFirstNameCustom("Anna-Aunt", "Rosa");
        foreach (var name in (string[])["Twin", "Anna-Aunt"])
        {
            stage.Characters.DisplayCharacter(name);
            Assert.Equal("short", stage.Characters.GetAppearanceData(name)!.CurHair);
        }
        Assert.Equal("Rosa", progress.GetCustomName("Anna-Aunt"));
        Assert.Equal("", CharacterTools.CheckAndAdoptRace("Twin"));
    }

    [Theory]
    [InlineData("Face", "File B", "B_body_default dress_red B_face_default hair_short acc_ear_gold")]
    [InlineData("Hair", "File long", "W_body_default dress_red W_face_default hair_long acc_ear_gold")]
    [InlineData("Outfit", "File walk", "W_body_arms coat_red W_face_default hair_short acc_ear_gold")]
    [InlineData("Accessory", "File None", "W_body_default dress_red W_face_default hair_short")]
    [InlineData("Multi", "Face B|Hair long|Outfit walk|Accessory Ear None", "B_body_arms coat_red B_face_default hair_long")]
    public void EachOptionIsWornUntilAnotherIsTakenOrTheChoiceBeginsAnew(string part, string look, string worn)
    {
        const string usual = "W_body_default dress_red W_face_default hair_short acc_ear_gold";
        stage.Characters.DisplayCharacter("Anna");
        stage.Figure("Anna").ChangeAccessory("ear_gold");
        var place = part == "Accessory" ? " (Ear Near)" : "";
        var choice = Stage.Line<LineGroupLookChoice>(
            $"*StartLookChoice Anna\n*Start{part}Choice{place}\n#Choice_look\nA. New ({look})\nB. As she is\n*End{part}Choice\n*EndLookChoice");
        stage.Characters.InitLookChoice(choice);
        stage.Characters.DisplayCharacter("Anna");
        stage.Characters.InstantChangeLook(choice.AppearanceChoices[0], -1);
        Assert.Equal(worn, stage.Pieces("Anna"));
        stage.Characters.InstantChangeLook(choice.AppearanceChoices[0], 7);
        Assert.Equal(usual, stage.Pieces("Anna"));

        stage.Characters.InstantChangeLook(choice.AppearanceChoices[0], 0);
        stage.Characters.EndLookChoice(shouldRestart: true);
        stage.Characters.DisplayCharacter("Anna");
        Assert.Equal(usual, stage.Pieces("Anna"));
    }

    [Fact]
    public void ASpeakerCanHaveAnothersBody()
    {
        stage.Characters.ChangeBody("Anna", "Annabell");
        stage.Say("Anna: Hello.");
        stage.World.Host.Run(1);
        Assert.True(stage.Figure("Annabell").Object.ActiveInHierarchy);
        Assert.False(stage.Figure("Anna").Object.ActiveInHierarchy);

        // A character goes with every body that it has had.
        stage.Characters.ClearCharacter("Anna");
        Assert.Empty(stage.Characters.CharacterStorage.GetAllCharacters());
        stage.Say("Anna: Hello again.");
        stage.World.Host.Run(1);
        Assert.True(stage.Figure("Anna").Object.ActiveInHierarchy);
    }

    [Theory]
    [InlineData("Anna", "Anna")]
    [InlineData("Robin", "Robin_M")]
    public void PicturesDependOnWhatTheReaderChose(string name, string picture)
    {
        stage.Config._GenderConfig = new StoryGenderConfig { ChooseGender = true, Character = [new GenderChooseCharacter { Name = "Robin", DefaultGender = "M" }] };
        StoryDirector.Instance.SDM.SaveClosetData(picture, "B", null, null, null, []);
        Assert.Equal(picture + "_B", CharacterTools.GetAvatarName(name));

        // One that was drawn for all does, too.
        var drawn = ResourcesAsset.Source!;
        ResourcesAsset.Source = (type, path) => type == typeof(Sprite) && !path.EndsWith("/" + name) ? null : drawn(type, path);
        Assert.EndsWith("/" + name, CharacterTools.GetAvatarImage(name)?.Name);
    }
}
