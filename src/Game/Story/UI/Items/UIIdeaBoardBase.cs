/// <summary>
/// A story's own board. Its animator has a trigger for each clue, named by the clue's id: what happens when the reader looks at the clue, or,
/// while "IsIdle", how the board looks since then.
/// </summary>
public class UIIdeaBoardBase : Component
{
    private const string IS_IDLE = "IsIdle";

    [Field] public Animator Anim = null!;

    /// <summary>On the close button's object.</summary>
    [Field] public Animator? CloseAnim;

    [Field] public List<UIIdeaBoardItemCell> ItemList = [];
    [Field] public Button CloseBtn = null!;

    /// <summary>Length of the way out, in seconds.</summary>
    [Field] public float OUT_TIME = 0.17f;

    public bool IsPlayingAnim { get; private set; }

    public virtual void Init(Action closeCallBack)
    {
        Anim.SetBool(IS_IDLE, true);
        var latest = "";
        foreach (var cell in ItemList)
        {
            cell.InitCell();
            if (cell.item?.ItemProgress > (int)IdeaBoardItemState.Active)
                latest = cell.Id;
        }
        if (latest.Length > 0)
            Anim.SetTrigger(latest);
        CloseBtn.Clicked.AddListener(closeCallBack);
    }

    public virtual void Refresh() => ItemList.ForEach(static cell => cell.RefreshCell());

    /// <summary>Shows what this clue means.</summary>
    public void ChangeTo(string status)
    {
        if (string.IsNullOrEmpty(status))
            return;
        Anim.SetBool(IS_IDLE, false);
        Anim.SetTrigger(status);
        AurivoxAudioManager.Instance.PostStorySFXPlay(StoryDirector.Instance.StoryCode, status);
        IsPlayingAnim = true;
    }

    public void ShowClose() => CloseBtn.Object.SetActive(true);

    public void HideClose() => CloseBtn.Object.SetActive(false);

    /// <summary>The clue hangs here and waits to be looked at.</summary>
    public bool CanReveal(string itemId) => ItemList.Exists(cell => cell.Id == itemId && cell.IsWaiting);
}
