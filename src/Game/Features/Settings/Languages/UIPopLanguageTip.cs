namespace Quorvel.UI;

public sealed class LanguageTranslateData
{
    [Field] public ELanguageCode LanguageCode;

    /// <summary>Id of the language's name.</summary>
    [Field] public string LocalizationKey = "";
}

/// <summary>Asks before the game, or a story, changes to another language.</summary>
public sealed class UIPopLanguageTip : UIOrvaneAnimView
{
    [Field] private UITextLocalization TipsText1 = null!;
    [Field] private UITextLocalization TipsText2 = null!;
    [Field] private List<LanguageTranslateData> LanguageTranslateList = [];

    private Action? OKCallBack, CancelCallBack;

    /// <summary>Both texts may name the language: ${LANGUAGE}.</summary>
    public void Init(string tip1Key, string tip2Key, ELanguageCode targetLanguage, Action? okCallBack, Action? cancelCallBack)
    {
        (OKCallBack, CancelCallBack) = (okCallBack, cancelCallBack);
        var name = LanguageTranslateList.Find(data => data.LanguageCode == targetLanguage)?.LocalizationKey;
        foreach (var (label, id) in new[] { (TipsText1, tip1Key), (TipsText2, tip2Key) })
        {
            if (name is not null)
                label.SetParam("LANGUAGE", name, UITextLocalization.EParamKeyType.NonStory);
            label.text = id;
        }
    }

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public void OnOK()
    {
        Close();
        OKCallBack?.Invoke();
    }

    public void OnCancel()
    {
        Close();
        CancelCallBack?.Invoke();
    }
}
