using Quorvel;

/// <summary>The texts of one statement that can be translated, each under the prefix of its key ids.</summary>
public sealed class LineLocalization
{
    public List<LocalizableContent> LocalizableContents { get; } = [];

    public int Count => LocalizableContents.Count;

    /// <summary>The ids at the end of the statement; a text takes the one that begins with its prefix.</summary>
    public List<string>? KeyIDs { get; set; }

    /// <param name="text">May end in key ids of its own, which are taken off.</param>
    public void Add(string prefix, string text)
    {
        var ids = ANTLRUtility.ParseLocalizedKeyID(text);
        if (ids is not null)
            text = ANTLRUtility.RemoveKeyID(text);
        Add(new LocalizableContent(ANTLRUtility.GetLocalizedKeyID(ids ?? KeyIDs, prefix), text, prefix));
    }

    public void Add(LocalizableContent content)
    {
        if (ANTLRUtility.TryGetLocalizeableContents(LocalizableContents, content.KEY_PREFIX) is null)
            LocalizableContents.Add(content);
        else
            LogUtil.Error("[LineLocalizable] Error To Add Same KEY_PREFIX : " + content.KEY_PREFIX);
    }

    /// <summary>Empty when there is no such text, or the text has no key id.</summary>
    public string Key(string prefix) => ANTLRUtility.TryGetLocalizeableContents(LocalizableContents, prefix)?.Key_ID ?? "";

    public string Text(string prefix) => ANTLRUtility.TryGetLocalizeableContents(LocalizableContents, prefix)?.LocalizableText ?? "";
}

public sealed record LocalizableContent(string Key_ID, string LocalizableText, string KEY_PREFIX);
