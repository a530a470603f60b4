/// <summary>For choices whose speaker stands on the right.</summary>
public sealed class UIChoiceBtnRModern : UIChoiceBtnModern;
