/// <summary>Asks whether a name is right.</summary>
public class UINameInputConfirmModern : UIConfirmChoice;
