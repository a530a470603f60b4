using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>An hourly gift.</summary>
public sealed class UIPopOnlineRewardItem : Component
{
    private const string Collect_ANIM_NAME = "idle2", Collect_ANIM_NAME_Idle1 = "idle1", GET_ANIM_NAME = "get";

    [Field] public Button _RewardButton = null!;
    [Field] public Image _MinIcon = null!;
    [Field] private SceneObject _DisableObj = null!;
    [Field] private SceneObject _CollectObj = null!;
    [Field] private SceneObject _LimitObj = null!;
    [Field] private UITextLocalization _Count = null!;
    [Field] private SceneObject? _VIPLock, _VIPBk, _VIPLock2, _VIPBk2;
    [Field] private SceneObject? FX;
    [Field] private Animator? Anim;

    private bool _bCollected;
    private string _startIdle = "";

    /// <param name="enabled">Its time has come.</param>
    public void InitView(bool enabled, bool collected, int count, bool isVIPItem)
    {
        _Count.text = CountText.Times(count);
        _bCollected = collected;
        _DisableObj.SetActive(collected);
        _CollectObj.SetActive(!collected && enabled);
        _LimitObj.SetActive(!collected && !enabled);
        _RewardButton.Interactable = !collected && enabled;
        FX?.SetActive(enabled && !collected && isVIPItem);
        InitVIP();
        if (!enabled && !collected)
            _startIdle = Collect_ANIM_NAME_Idle1;
    }

    public void FirstInView()
    {
        if (_bCollected)
            _startIdle = Collect_ANIM_NAME;
    }

    public void InitVIP()
    {
        var isVip = PlayerDataManager.Instance.HasSubscriptionRights;
        foreach (var mark in (SceneObject?[])[_VIPLock, _VIPLock2])
            mark?.SetActive(!isVip);
        foreach (var ground in (SceneObject?[])[_VIPBk, _VIPBk2])
            ground?.SetActive(isVip);
    }

    public bool CanClicked() => !_bCollected;

    public void PlayGet()
    {
        if (Anim.Alive() && Object.ActiveInHierarchy)
            Anim.Play(GET_ANIM_NAME);
    }

    protected override void OnStart()
    {
        if (Anim.Alive() && _startIdle.Length > 0)
            Anim.Play(_startIdle);
    }
}
