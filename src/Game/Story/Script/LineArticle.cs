/// <summary>
/// Adds just the type Article to Line and opens no block.
/// </summary>
public sealed class LineArticle : Line
{
    public override LineType Type => LineType.Article;
}
