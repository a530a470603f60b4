using System.Collections;
using Quorvel.Beaconry;
using Quorvel.Login;
using Quorvel.UserData;
using Server.Models.Response;

namespace Quorvel.UI;

// The end of an account: two questions, the server's answer, then nothing of it stays on this device.
public sealed partial class UISubviewSettings
{
    private bool _accountDeletionCleanupRunning;

    public void OpenDeleteAccountConfirmView()
    {
        var question = UIPopAccountDeletionConfirm.OpenView();
        question?.RegisterButton(OpenDeleteAccountConfirmViewStep2, null);
        question?.Open();
    }

    public void OpenDeleteAccountConfirmViewStep2()
    {
        var question = UIPopAccountDeletionConfirmStep2.OpenView();
        question?.RegisterButton(consent => DoDeleteAccount(consent, question.Close), null);
        question?.Open();
    }

    /// <param name="consentText">The server says whether it is the right one.</param>
    /// <param name="onClose">Takes the question away.</param>
    public void DoDeleteAccount(string? consentText, Action? onClose)
    {
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        RequestManager.Instance.CleanupAccount(consentText ?? "",
            _ =>
            {
                OnAccountDeleted();
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            },
            (code, error) =>
            {
                switch (code)
                {
                    case ECode.AccountNotExist:
                        LogUtil.Warning("Account Not Exists! " + error);
                        onClose?.Invoke();
                        OnAccountDeleted();
                        break;
                    case ECode.AccountDeletionConsentError:
                        LogUtil.Warning("[UISubviewSettings] " + error);
                        Tell("ACCOUNT_DELETION_CONSENT_ERROR_CONTENT", "ACCOUNT_DELETION_CONSENT_ERROR_TITLE");
                        break;
                    default:
                        LogUtil.Warning("[UISubviewSettings] " + error);
                        onClose?.Invoke();
                        Tell("ACCOUNT_DELETION_ERROR_CONTENT", "ACCOUNT_DELETION_ERROR_TITLE");
                        break;
                }
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            });
    }

    /// <summary>The server has forgotten the player: the device does so too, whatever else fails.</summary>
    public void OnAccountDeleted()
    {
        if (_accountDeletionCleanupRunning)
            return;
        _accountDeletionCleanupRunning = true;
        // Goes on when the page is closed.
        Settings.StartRoutine(ForgetPlayer());
    }

    private static IEnumerator ForgetPlayer()
    {
        var farewell = TalewispIntegration.PrepareForAccountDeletionAsync();
        yield return Wait.For(farewell);
        if (farewell.Exception is { } unheard)
            LogUtil.Error("[UISubviewSettings] Messages may still come for the deleted account: " + unheard.Message);
        var language = Settings.LanguageCode;
        foreach (var step in (Action[])[SocialLoginHelper.LogoutAfterAccountDeletion, LocalStorage.DeleteAll, ServiceJournal.Delete, Preferences.DeleteAll])
            try
            {
                step();
            }
            catch (Exception fault)
            {
                LogUtil.Error($"[UISubviewSettings] Something of the deleted account stays here, {step.Method.Name} failed: {fault.Message}");
            }
        // The device still speaks the player's language.
        Settings.ChangeLanguageCode(language, isRefresh: false);
        Tell("ACCOUNT_DELETION_SUCCESS_CONTENT", "ACCOUNT_DELETION_SUCCESS_TITLE", static () =>
        {
            GameLoop.Quit();
            // The deletion itself has been reported and logged meanwhile.
            ServiceJournal.Delete();
            LogUtil.DeleteLogFiles();
        });
    }

    private static void Tell(string content, string title, Action? onOk = null)
    {
        var notice = UIPopCommonWarningMin.CreateView(content, title, "BUTTON_CONFIRM", "", bSingleButton: true);
        notice?.RegisterButton(onOk, null);
        notice?.Open();
    }
}
