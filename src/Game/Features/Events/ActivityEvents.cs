using Quorvel;

// An activity begins or ends: what leads to it shows or hides.

public sealed class LimitedPackOpenOrCloseEvent : TamberGameEvent;

public sealed class LimitedProgressPackOpenOrCloseEvent : TamberGameEvent;

public sealed class SecretBoxEventOpenOrCloseEvent : TamberGameEvent;

public sealed class SignInSevenDaysOpenOrCloseEvent : TamberGameEvent;

public sealed class KeyFreeOpenOrCloseEvent : TamberGameEvent;

public sealed class PuzzleOpenOrCloseEvent : TamberGameEvent;
