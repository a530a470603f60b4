// What scripts, player and staging say to each other. Members are written by name in scripts and in templates.

public enum ModelZoom { Full = 1, Half, LowHalf, Close }

public enum ModelZoomType { ChangeAll, CharacterOnly, SceneOnly }

public enum SceneSwitchType { Fade, Direct, Distortion }

/// <summary>Who speaks. All but the main character, the narrator and the tutorial are others.</summary>
public enum DialogueIDName { MC, Narrator, Tutorial, Other }

public enum DialoguePosition { Left = -1, Center, Right }

/// <summary>How one speaker takes over from another.</summary>
public enum DialogueSwitchType { SideToMiddle, OppositeSides, SameSide, MiddleToSide, SamePerson, None }

public enum DialogueDisplayMode { Silhouette, Invisible, Default }

public enum CharacterState { None, PhoneCalling }

public enum CameraMoveDirection { Left = -1, Center, Right }

/// <summary>What the name of a picture depends on.</summary>
public enum CrossType { Empty, CrossRace, CrossDress, CrossGender, CrossAll }

/// <summary>Where an effect plays.</summary>
public enum StoryEffectType { Scene, Screen, Character, FrontCharScreen, None }

public enum ChatShowType { Unknown, Display, Custom }

public enum PhoneCallType { In, Out, On }

public enum PhoneCallShowType { Unknown, Display, Custom, VoiceMail }

public enum TVDevices { OldTV, NewTV }

public enum SendImageType { Picture, Video }

/// <summary>When the reader may leave the idea board: at any time, or when an item on it has been revealed.</summary>
public enum UnlockWhenType { None, PlayEnd }

public enum NameInputPart { FirstName, LastName }

public enum ChoiceDirection { LEFT = -1, RIGHT = 1 }

public enum ZoomType { RaceChoice, HairChoice, OutfitChoice, WholeBodyChoice, ConfirmLook, MultiChoice }

/// <summary>What a part of a look is worn on.</summary>
public enum CharacterBody { Face = 0, Hair = 3, Suit = 6, Outfit = 10, Accessory = 11 }

public enum StoryRunState { Running, End }
