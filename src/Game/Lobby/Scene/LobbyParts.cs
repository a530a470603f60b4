namespace Quorvel.UI;

// These components only say in the templates what a part of the lobby is.

public sealed class UILobbyPageView : Component;

public sealed class UISubContentView : Component;

public sealed class UITopNavigation : Component;

public sealed class UIStatusView : Component;
