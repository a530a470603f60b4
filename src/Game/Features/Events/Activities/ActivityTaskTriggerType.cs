namespace Quorvel.Activities;

/// <summary>What a player does for an activity.</summary>
public enum ActivityTaskTriggerType
{
    ChoiceFreeOption = 1,
    ChoicePaymentOption,
    FinishChapter,
}
