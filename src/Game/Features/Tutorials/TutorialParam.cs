using Quorvel.UI;

namespace Quorvel.Tutorial;

/// <summary>What the next tutorial steps show, and where.</summary>
public static class TutorialParam
{
    public static string _Param1 = "", _Param2 = "", _Param3 = "";
    public static UITutorialView? _UITutorial;
    public static UITutorialInvisibleMask? _UITutorialInvisibleMask;

    public static void Set(string param1, string param2, string param3) => (_Param1, _Param2, _Param3) = (param1, param2, param3);

    public static void Reset()
    {
        Set("", "", "");
        var (view, mask) = (_UITutorial, _UITutorialInvisibleMask);
        (_UITutorial, _UITutorialInvisibleMask) = (null, null);
        view?.EndTutorial();
        mask?.Close();
    }
}
