using Quorvel;
using Quorvel.UI;

/// <summary>A bar for each attribute. They come and leave one after the other.</summary>
public sealed class UIAttributePreviewModern : UIAttributePreviewBase
{
    private const string IN_ANIM_NAME = "in", OUT_ANIM_NAME = "out";

    [Field] private List<AttributeProgressBar> AttributeList = [];

    // Seconds.
    [Field] private float moveInDelay = 0.5f, moveInInterval = 0.2f, moveOutDelay = 0.5f, moveOutInterval = 0.2f;

    /// <summary>For the last one to leave.</summary>
    [Field] private float outAnimTime = 0.25f;

    private int count;

    public override void Init(UIMainChoiceBase choice)
    {
        base.Init(choice);
        _tweenRecorder.KillAllTweens();
        UIPopup.MakeRoom(Object);
        AttributeList.ForEach(static bar => bar.Obj.SetActive(false));
        count = 0;
    }

    public override void SetAttributeProgress(SpecialAttribute data, Sprite? icon)
    {
        if (count == AttributeList.Count)
        {
            LogUtil.Error("[UIAttributePreviewModern] Attribute count is over 3!");
            return;
        }
        AttributeList[count++].Show(data, icon);
    }

    public override void ShowAttributeProgress()
    {
        for (var i = 0; i < count; i++)
            PlayLater(moveInDelay + moveInInterval * i, AttributeList[i], IN_ANIM_NAME);
    }

    public override void RemoveAttributeProgress()
    {
        var last = 0f;
        for (var i = 0; i < count; i++)
            PlayLater(last = moveOutDelay + moveOutInterval * i, AttributeList[count - 1 - i], OUT_ANIM_NAME);
        DODelay(last + outAnimTime, Close);
    }

    public override void Close() => PostClose();

    private void PlayLater(float seconds, AttributeProgressBar bar, string state) => DODelay(seconds, () => bar.Anim.Play(state));
}

public sealed class AttributeProgressBar : Component
{
    [Field] public SceneObject Obj = null!;
    [Field] public Animator Anim = null!;

    /// <summary>0 to 1.</summary>
    [Field] private Image Slider = null!;

    [Field] private Image Icon = null!;
    [Field] private UITextLocalization AttributeName = null!;
    [Field] private Label AttributeCount = null!;

    public void Show(SpecialAttribute data, Sprite? icon)
    {
        Icon.Sprite = icon;
        Icon.Object.SetActive(icon is not null);
        AttributeName.text = data._attributeName;
        var value = StoryDirector.Instance.SDM.TryGetAttributeValue(data._attributeName, out var found) ? found.LongValue : 0;
        AttributeCount.Text = value.ToString();
        Slider.FillAmount = data.MaxValue > 0 ? (float)value / data.MaxValue : 0;
        Obj.SetActive(true);
    }
}
