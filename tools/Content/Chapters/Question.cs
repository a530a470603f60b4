namespace Fablet.Content;

/// <summary>"Courage >= 3", "Gender Leo == M" or "HasItem key".</summary>
/// <param name="About">"Gender" or "HasItem"; empty for a value of the story.</param>
/// <param name="Word">Which word it must be; null for numbers.</param>
internal sealed record Question(string About, Word Name, Word? Word)
{
    public static IEnumerable<Question> In(Word[] condition)
    {
        for (var i = 0; i < condition.Length - 1; i++)
            if (condition[i].Text is "HasItem" or "HasInventory" or "HasIdeaBoard" or "IsWearing")
                yield return new Question(condition[i].Text, condition[i + 1], null);
            else if (i > 0 && condition[i].Text is "==" or ">" or "<" or ">=" or "<=" && condition[i - 1].Text is not ("InventoryCount" or "IdeaBoardCount"))
                yield return new Question(i > 1 && condition[i - 2].Text is "Gender" or "Race" ? condition[i - 2].Text : "", condition[i - 1],
                    condition[i].Text == "==" && char.IsLetter(condition[i + 1].Text[0]) ? condition[i + 1] : null);
    }
}
