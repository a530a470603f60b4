/// <summary>A letter that the reader's character writes. Who speaks meanwhile comes as in plain reading, and leaves when it is written on.</summary>
public sealed class CharacterDisplayContextWriteLetter : CharacterDisplayContextDefault
{
    public Tween TryMoveOutCharacter() => new Sequence().Append(DOMoveOutCurChar()).AppendCallback(ResetLocalCharacterRecords);
}
