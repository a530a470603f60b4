using System.Numerics;

namespace Quorvel.UI;

/// <summary>What a piece brought, for a moment beside it.</summary>
public sealed class Puzzle_RewardPop : Component
{
    private const float Rise = 50, RiseSeconds = 2, UntilIn = 0.1f, InSeconds = 1.5f, OutSeconds = 1, StaySeconds = 1.5f;

    [Field] private List<Image> icon = [];

    /// <summary>In the order of the pictures.</summary>
    [Field] private List<Label> rewardTxt = [];

    [Field] private List<ItemSpriteList> Icons = [];

    private Tween? fading;

    public void SetRewards(List<ItemGroup> rewards)
    {
        for (var i = 0; i < icon.Count; i++)
        {
            icon[i].Object.SetActive(i < rewards.Count);
            rewardTxt[i].Object.SetActive(i < rewards.Count);
            if (i >= rewards.Count)
                continue;
            icon[i].Sprite = Icons.Find(picture => picture.Id == rewards[i].ItemId)?.Sprite;
            rewardTxt[i].Text = CountText.Plus(rewards[i].ItemCount);
        }
    }

    /// <summary>It rises, and goes by itself.</summary>
    public void FadeIn()
    {
        var end = Object.Box.AnchoredPosition + new Vector2(0, Rise);
        Tween.Vector(() => Object.Box.AnchoredPosition, place => Object.Box.AnchoredPosition = place, end, RiseSeconds).Ease(Ease.OutQuint).OwnedBy(this);
        var group = Object.GetOrAdd<CanvasGroup>();
        group.Alpha = 0;
        fading = group.FadeTo(1, InSeconds).Delay(UntilIn).OwnedBy(this);
        Tweens.Call(StaySeconds, FadeOut).IgnoreTimeScale().OwnedBy(this);
    }

    public void FadeOut()
    {
        fading?.Kill();
        Object.GetOrAdd<CanvasGroup>().FadeTo(0, OutSeconds).OwnedBy(this).OnComplete(() => Object.Destroy());
    }
}
