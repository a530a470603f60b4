using Quorvel.UI;

namespace Quorvel.Purchasing;

/// <summary>Stands in for a platform that asks players for their consent before adverts, where <see cref="DeviceAdverts.ConsentApplies"/>.</summary>
public static class DeviceConsent
{
    internal const string AnswerKey = "ConsentFormSeen";

    /// <summary>Until the player has answered the form.</summary>
    public static bool IsRequired => DeviceAdverts.ConsentApplies && !Preferences.Has(AnswerKey);

    public static bool IsFormAvailable => IsRequired;

    /// <param name="onUpdated">Gets what went wrong, or null.</param>
    public static void Update(bool isUnderAge, Action<string?> onUpdated) => MainThread.Post(() => onUpdated(null));

    public static void LoadForm(Action<ConsentForm?, string?> onLoaded) => MainThread.Post(() => onLoaded(new ConsentForm(), null));

    /// <summary>The platform's own question.</summary>
    public sealed class ConsentForm
    {
        /// <param name="onDismissed">Gets what went wrong, or null.</param>
        public void Show(Action<string?> onDismissed)
        {
            if (UIPopCommonWarning.CreateView("CONSENT_FORM_DESC", "CONSENT_FORM_TITLE", "", "", bSingleButton: true) is not { } view)
            {
                onDismissed("There is no room for the form.");
                return;
            }
            view.RegisterButton(Answer, Answer);
            view.Open();

            void Answer()
            {
                Preferences.SetText(AnswerKey, "True");
                Preferences.Save();
                onDismissed(null);
            }
        }
    }
}
