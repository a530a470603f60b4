namespace Fablet.Engine;

public enum FitMode
{
    None,
    Min,
    Preferred,
}

/// <summary>Gives its own rectangle the size that the content asks for. Switched off, the last size stays.</summary>
public sealed class SizeFitter : LayoutPart, ILayoutController
{
    private FitMode width, height;

    [Field("width")]
    public FitMode Width
    {
        get => width;
        set => Change(ref width, value);
    }

    [Field("height")]
    public FitMode Height
    {
        get => height;
        set => Change(ref height, value);
    }

    public void Arrange(int axis)
    {
        var mode = axis == 0 ? width : height;
        if (mode == FitMode.None)
            return;
        var wish = Layout.WishOf(Box, axis);
        Box.ResizeByLayout(axis, Math.Max(0, mode == FitMode.Min ? wish.Min : wish.Preferred));
    }
}
