namespace Quorvel.UI;

// A card for each activity. Templates and the page of events name them.

public sealed class UIEventJigsawPuzzle() : UIActivityCard(LobbyActivity.Jigsaw);

public sealed class UIEventKeyFree() : UIActivityCard(LobbyActivity.KeyFree);

public sealed class UIEventLimitedPack() : UIActivityCard(LobbyActivity.LimitedPack);

public sealed class UIEventLimitedProgressPack() : UIActivityCard(LobbyActivity.ProgressPack);

public sealed class UIEventPiggyBank() : UIActivityCard(LobbyActivity.PiggyBank);

public sealed class UIEventSecretBox() : UIActivityCard(LobbyActivity.SecretBox);

public sealed class UIEventSignInSevenDays() : UIActivityCard(LobbyActivity.SevenDays);

/// <summary>The page opens the view of the season.</summary>
public sealed class UIEventReadingReward() : UIActivityCard(LobbyActivity.ReadingPass);
