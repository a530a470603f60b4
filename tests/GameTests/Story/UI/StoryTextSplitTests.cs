using Fablet.Engine;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class StoryTextSplitTests : IDisposable
{
    private readonly GameWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("Hello there. How are you? I am fine.", "Hello there. How are you?", "Hello there. How are you?|I am fine.")]
    [InlineData("Hello there, how are you", "Hello there, how", "Hello there,|how are you")]
    [InlineData("<color=red>aaa. bbb</color>", "aaa. b", "<color=red>aaa.</color>|<color=red>bbb</color>")]
    [InlineData("<i>a <color=blue>b. c</color> d. e</i>", "c d.", "<i>a <color=blue>b.</color></i>|<i><color=blue>c</color> d.</i>|<i>e</i>")]
    [InlineData("<b>aaa. bbb</b>", "aaa. b", "<b>aaa.</b>|<b>bbb</b>")]
    [InlineData("<color=#217E78>aaa. bbb</color>", "aaa. b", "<color=#217E78>aaa.</color>|<color=#217E78>bbb</color>")]
    [InlineData("<size=80>mm mm mm</size>", "mmmmmm", "<size=80>mm</size>|<size=80>mm</size>|<size=80>mm</size>")]
    // French has blanks inside its quotes and before its marks.
    [InlineData("Viens donc. « Oui. » Bon.", "Viens donc. « Oui.", "Viens donc.|« Oui. » Bon.")]
    [InlineData("Il part « vraiment » ?", "Il part « vraiment »", "Il part|« vraiment » ?")]
    // A blank inside a tag is no place for a cut, a letter of two characters neither.
    [InlineData("mm <sprite name=emoji_1> mm", "mm ", "mm|<sprite name=emoji_1>|mm")]
    [InlineData("😀😀😀", "😀😀", "😀😀|😀")]
    [InlineData("mmm", "", "m|m|m")]
    public void PagesEndWhereReadersPause(string text, string widestPage, string pages)
    {
        var label = new SceneObject("label").Add<Label>();
        label.Style = new TextStyle { Size = 40 };
        label.Box.Width = TextLayout.Measure(widestPage, label.Style).Width + 2;
        Assert.Equal(pages.Split('|'), StoryTextSplit.CalculateDialogString(text, 1, label));
    }

    [Theory]
    [InlineData("<i>a<color=red>b</color></i>c", "abc")]
    [InlineData("a</i> <color=red>b <i>c</i>", "a</i> <color=red>b c")]
    public void OnlyMarkersWithoutTheirPartnerStay(string text, string left) => Assert.Equal(left, TextSplitTool.TryClearRichText(text));

    [Fact]
    public void ChinesePausesHaveNoBlanks()
    {
        UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Hans, isRefresh: false);
        var label = new SceneObject("label").Add<Label>();
        label.Box.Width = TextLayout.Measure("灯灭了。海不见了……", label.Style).Width + 2;
        Assert.Equal(["灯灭了。海不见了……", "你在哪？"], StoryTextSplit.CalculateDialogString("灯灭了。海不见了……你在哪？", 1, label));
    }
}
