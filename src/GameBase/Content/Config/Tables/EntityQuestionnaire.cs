namespace Quorvel.Config;

/// <summary>The questions of a questionnaire.</summary>
public sealed class EntityQuestionnaire : ConfigTable<EntityQuestionnaire.Data>
{
    public sealed class Data
    {
        [Field] public int ID;

        /// <summary>How far the bar is at this question.</summary>
        [Field] public int QuestionPrograss;

        [Field] public string Question = "";

        /// <summary>The question that follows each answer.</summary>
        [Field] public List<int> QuestionJump = [];

        /// <summary>A <see cref="QuestionnaireType"/>.</summary>
        [Field] public int Type;
        [Field] public string Option1 = "", Option2 = "", Option3 = "", Option4 = "", Option5 = "", Option6 = "";
    }
}
