using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player chooses the language of the game, which then starts anew.</summary>
public sealed class UIPopSystemChangeLanguage : UIOrvaneAnimView
{
    [Field] private List<UISystemLanguageCell> LanguageCellList = [];

    /// <summary>Chosen here, not yet the game's.</summary>
    public ELanguageCode CurLanguage { get; private set; }

    private static List<ELanguageCode> Supported => FontSetting.Current.SupportLanguages;

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public override void Show()
    {
        base.Show();
        CurLanguage = DataEntityManager.Instance.LanguageCode;
        Refresh();
        foreach (var language in Supported.AsEnumerable().Reverse().Append(CurLanguage))
            LanguageCellList.Find(cell => cell.LanguageCode == language)?.Object.SetAsFirstSibling();
    }

    public void Refresh()
    {
        foreach (var cell in LanguageCellList)
        {
            var isSupported = Supported.Contains(cell.LanguageCode);
            cell.Init(CurLanguage, !isSupported);
            cell.RegisterButton(isSupported ? () => ChangeLanguage(cell.LanguageCode) : LanguageUnsupport);
        }
    }

    public void ChangeLanguage(ELanguageCode language)
    {
        CurLanguage = language;
        Refresh();
    }

    public void LanguageUnsupport() =>
        UIPopCommonWarningMin.CreateView("TIPS_LANGUAGE_UNSUPPORT_DESC", "TIPS_LANGUAGE_UNSUPPORT_TITLE", "", "", bSingleButton: true)?.Open();

    public void OnConfirmButton()
    {
        if (CurLanguage == DataEntityManager.Instance.LanguageCode)
        {
            Close();
            return;
        }
        if (WindowManager.Instance?.LoadPanel<UIPopLanguageTip>(nameof(UIPopLanguageTip)) is not { } question)
            return;
        question.Init("LANGUAGE_CHANGE_TIP_TIP1", "LANGUAGE_CHANGE_TIP_TIP2", CurLanguage, () =>
        {
            UserDataManager.Instance.ChangeLanguageCode((int)CurLanguage, isRefresh: true);
            OrvaneSceneDirector.Instance.SwitchLanguageStoryCode = "";
            Close();
        }, Close);
        question.Open();
    }
}
