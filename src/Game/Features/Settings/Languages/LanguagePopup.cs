using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player chooses a language, in which the game then starts anew.</summary>
public abstract class LanguagePopup<T> : UIOrvaneAnimView where T : LanguageCell
{
    [Field] protected List<T> LanguageCellList = [];

    /// <summary>Chosen here, not yet the game's.</summary>
    public ELanguageCode CurLanguage { get; private set; }

    /// <summary>Whose page comes back after the new start; empty for none.</summary>
    protected virtual string StoryCode => "";

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public void Refresh()
    {
        foreach (var cell in LanguageCellList)
        {
            var isThere = IsThere(cell.LanguageCode);
            ShowCell(cell, !isThere);
            cell.RegisterButton(isThere ? () => ChangeLanguage(cell.LanguageCode) : LanguageUnsupport);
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
            OrvaneSceneDirector.Instance.SwitchLanguageStoryCode = StoryCode;
            Close();
        }, Close);
        question.Open();
    }

    protected virtual void ShowCell(T cell, bool isLocked) => cell.Init(CurLanguage, isLocked);

    protected virtual bool IsThere(ELanguageCode language) => FontSetting.Current.SupportLanguages.Contains(language);

    /// <summary>The language that is in use comes first, then those that can be chosen.</summary>
    protected void Begin(ELanguageCode language)
    {
        ChangeLanguage(language);
        foreach (var next in FontSetting.Current.SupportLanguages.AsEnumerable().Reverse().Where(IsThere).Append(language))
            LanguageCellList.Find(cell => cell.LanguageCode == next)?.Object.SetAsFirstSibling();
    }
}
