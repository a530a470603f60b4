/// <summary>Lets the reader pass the looks on offer and take one (<see cref="ConfirmAppearanceChoiceEvent"/>).</summary>
public abstract class UILookChoice : StoryAnimBase
{
    public abstract void InitView(LineGroupAppearanceChoice group);
}
