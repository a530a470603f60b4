/*
 * Names kinds of questionnaire, face and activity; except in QuestionnairePage, values start at 1,
 * so 0 names none.
 */
namespace Quorvel.Config;

public enum QuestionnaireType { SingleChoice = 1, MultipleChoice, ShortAnswer }

public enum QuestionnairePage { StoryPrize, LobbyPrize }

public enum FaceRaceType { A = 1, B, L, W }

/// <summary>
/// GetActivityDuration parses these names from a row's text, so a renamed member no longer matches
/// the tables.
/// </summary>
public enum ActivityType { PiggyBank = 1, ReadingReward, LimitedPack, SignInSevenDays, KeyFree }
