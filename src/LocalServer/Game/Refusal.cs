namespace Fablet.LocalServer;

/// <summary>Ends a call without any effect; the game gets the code.</summary>
internal sealed class Refusal(ECode code) : Exception(code.ToString())
{
    public ECode Code { get; } = code;
}
