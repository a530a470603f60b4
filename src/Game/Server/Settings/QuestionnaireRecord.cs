using Server.Models;

namespace Quorvel.UserData;

/// <summary>How far the player is in a questionnaire, with the answers.</summary>
[WireRecord]
public sealed class QuestionnaireRecord
{
    /// <summary>The question on show, counted from 1.</summary>
    public int Progress;

    /// <summary>How many questions there are.</summary>
    public int ProgressMax;

    public List<Question> QuestionRecord = [];

    public QuestionnaireRecord() { }

    public QuestionnaireRecord(int progressMax)
    {
        (Progress, ProgressMax) = (1, progressMax);
        for (var i = 0; i < progressMax; i++)
            QuestionRecord.Add(new Question());
    }
}

[WireRecord]
public sealed class Question
{
    public int QuestionID;

    /// <summary>The option that was picked.</summary>
    public int option;

    /// <summary>The answer in the player's own words.</summary>
    public string content = "";
}
