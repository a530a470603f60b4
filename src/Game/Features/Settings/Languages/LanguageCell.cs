namespace Quorvel.UI;

/// <summary>A language that can be chosen, or could be one day.</summary>
public abstract class LanguageCell : Component
{
    [Field] public ELanguageCode LanguageCode;
    [Field] private Button Btn = null!;

    /// <summary>Shown on the chosen one.</summary>
    [Field] private SceneObject Mark = null!;

    /// <summary>Shown where there are no texts yet.</summary>
    [Field] private SceneObject Lock = null!;

    public void Init(ELanguageCode selectedLanguage, bool isLock)
    {
        Lock.SetActive(isLock);
        Mark.SetActive(selectedLanguage == LanguageCode);
    }

    /// <summary>Replaces the callback before.</summary>
    public void RegisterButton(Action callback)
    {
        Btn.Clicked.RemoveAllListeners();
        Btn.Clicked.AddListener(callback);
    }
}
